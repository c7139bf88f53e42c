#include "game/pawnshop/shop/screens/RouletteUI.h"

#include <algorithm>

#include "engine/core/Scenes.h"
#include "engine/core/Waits.h"
#include "engine/data/Format.h"
#include "engine/motion/Tween.h"
#include "engine/ui/ParticleBurst.h"
#include "framework/core/app/KvApp.h"
#include "framework/core/audio/IAudioManager.h"
#include "framework/core/logging/KvDebug.h"
#include "framework/core/signals/GameServices.h"
#include "framework/core/signals/SignalBoard.h"
#include "framework/core/ui/KvBackKeyManager.h"
#include "framework/services/localization/Localize.h"
#include "game/core/constants/AnalyticsConstants.h"
#include "game/core/currencies/CurrencyModel.h"
#include "game/core/currencies/VirtualOffersAndTransactionsAnalytics.h"
#include "game/onboarding/screens/TutorialTarget.h"
#include "game/pawnshop/shop/IPawnShopController.h"
#include "game/pawnshop/shop/Offers.h"
#include "game/pawnshop/shop/PawnShopSignals.h"
#include "game/pawnshop/shop/screens/TallButton.h"

namespace Gavelon {
namespace {

constexpr double StartSeconds = 1.3, EndSeconds = 5;
constexpr int StartTurns = 1, EndTurns = 5, SectorCount = 4;

IPawnShopController& Controller() { return GameServices::GetService<IPawnShopController>(); }

}  // namespace

void RouletteUI::Started() {
  auto& board = GameServices::GetService<SignalBoard>();
  board.Publish(RouletteOpenSignal{});
  for (const Ref<Button>& button : {spinButton, spinHcButton})
    button->Clicked.Listen(*this, [this] { DoRenewOffer(); });
  acceptButton->Clicked.Listen(*this, [this] { Accept(); });
  closeButton->Clicked.Listen(*this, [this] {
    KvApp::Audio().PlaySound("sfx_button_back");
    DoClose();
  });
  busy->Changed.Listen(*this, [this] { UpdateButton(); });
  busy->LockChanged.Listen(*this, [this](bool isLocked) { closeButton->Interactable = !isLocked; });
  auto& balances = GameServices::GetService<CurrencyModel>();
  balances.OnUpdateCache.Listen(*this, [this] { UpdateButton(); });  // the player may have bought energy
  balances.OnInvalidateCache.Listen(*this, [this] { UpdateButton(); });
  KvBackKeyManager::Instance().RegisterRecurringBackKeyEvent(*this, [this] { OnBackKey(); });

  if (const auto request = board.Consume<RouletteOpenRequestSignal>()) pawnItem = request->SellTimerStatus;
  const auto multipliers = Controller().Model().GetNegotiationOvertaxRouletteMultipliers();
  rouletteValues = SectorValues(ListPriceOf(pawnItem), multipliers);
  rouletteValues.resize(std::min(rouletteValues.size(), sectors.size()));
  for (int index = 0; const int value : rouletteValues) ShowSector(index++, value);
  ShowOffer();
  LogVirtualOfferAnalytics();
}

void RouletteUI::Destroyed() { KvApp::Audio().StopAllSounds("sfx_pawn_roulette_spin"); }

void RouletteUI::ShowSector(int index, int value) {
  rouletteValues[index] = value;
  sectors[index].value->SetText("$" + std::to_string(value));
  sectors[index].profit->Show(ListPriceOf(pawnItem), value);
}

void RouletteUI::ShowOffer() {
  offerTxt->SetText("$" + std::to_string(pawnItem.OfferValue));
  spinButton->GetObject().SetActive(!HasSpun());
  spinHcButton->GetObject().SetActive(HasSpun());
  UpdateButton();
}

Task<> RouletteUI::UpdateButton() {
  acceptButton->Interactable = !busy->IsSet();
  spinButton->Interactable = spinHcButton->Interactable = false;  // until the balances are known
  if (busy->IsSet()) co_return;
  const auto balances = co_await GameServices::GetService<CurrencyModel>().Get();
  if (busy->IsSet() || !balances) co_return;
  const IPawnShopModel& model = Controller().Model();
  spinButton->Interactable = model.CanAffordEnergyRoulette(*balances);
  spinHcButton->Interactable = model.CanAffordHCRoulette(*balances);
}

void RouletteUI::LogVirtualOfferAnalytics() const {
  GameServices::GetService<VirtualOffersAndTransactionsAnalytics>().LogVirtualOffer(
      {.Location = ScreenAnalyticConstants::PawnShopRoulette,
       .OfferId = HasSpun() ? "pawnshop-roulette-hc" : "pawnshop-roulette-energy",
       .OfferType = HasSpun() ? CurrencyAmounts::HardCurrencyString : CurrencyAmounts::EnergyString,
       .CurrencyType = {"roulette-spin"},
       .CurrencyValue = {1},
       .ProductId = "",
       .OfferPrice = ""});
}

Task<> RouletteUI::DoRenewOffer() {
  if (busy->IsSet()) co_return;
  KvApp::Audio().PlaySound("sfx_pawn_roulette_spin");
  Subscription spinning = busy->Hold();
  pointerAnimator->SetTrigger("Tick");
  if (!HasSpun() && Controller().Model().GetNegotiationOvertaxRouletteEnergy() > 0) energyAnimator->SetTrigger("Down");
  renewal = Controller().Model().RenewOfferV2(pawnItem.TimerId);
  const auto renewed = co_await renewal;
  if (!renewed) {
    pointerAnimator->SetTrigger("Rest");
    co_return KvDebug::LogError("[RouletteUI] could not complete renew offer v2.");
  }
  const bool isBetter = renewed->OfferValue > pawnItem.OfferValue;
  pawnItem = *renewed;
  co_await Spin(NearestSector(rouletteValues, pawnItem.OfferValue));
  pointerAnimator->SetTrigger("Rest");
  if (isBetter) PlayBurst(*pointerAnimator->GetObject().GetWidget(), "Particles/spark", Bursts::Sparks);
  ShowOffer();
  GameServices::GetService<SignalDispatcher>().Dispatch<RouletteFinishSpinSignal>();
  LogVirtualOfferAnalytics();
  spinHcButton->IsFrozen = true;  // the player may have kept tapping while the wheel turned
  spinning.Cancel();
  co_await Seconds(1);
  spinHcButton->IsFrozen = false;
}

// It swings back and makes a turn. Then it races, and creeps to rest on the sector with the new offer.
Task<> RouletteUI::Spin(int stopIndex) {
  GameServices::GetService<SignalDispatcher>().Dispatch<RouletteStartSpinSignal>();
  if (stopIndex < 0) co_return;
  float& angle = selfRectTransform->Rotation;
  const float start = lastIndexStopped < 0 ? 0 : AngleOfSector(lastIndexStopped);
  const auto turnTo = [&](float end, double seconds, Ease ease) {
    return TweenTo(*this, *selfRectTransform, &Object::Rotation, end, seconds).SetEase(ease);
  };
  angle = start;
  co_await turnTo(start + 360 * StartTurns, StartSeconds, Ease::InBack);
  if (rouletteValues[stopIndex] != pawnItem.OfferValue) ReplaceSector(stopIndex);
  angle = start;
  co_await turnTo(360 * EndTurns + AngleOfSector(stopIndex), EndSeconds, Ease::OutCirc);
  lastIndexStopped = stopIndex;
}

void RouletteUI::ReplaceSector(int index) {
  std::string warning = Format("[RouletteUI] offerValue not match with roulette options. {0} - ", pawnItem.OfferValue);
  for (const int value : rouletteValues) warning += Format("{0},", value);
  KvDebug::LogWarning(warning + Format(" . Best replace index {0}", index));
  ShowSector(index, pawnItem.OfferValue);
}

void RouletteUI::Accept() {
  KvApp::Audio().PlaySound("sfx_claim_sold_all");
  GameServices::GetService<SignalDispatcher>().Dispatch(RouletteAcceptOfferSignal{pawnItem});
  DoClose();
}

void RouletteUI::OnBackKey() {
  if (Controller().IsOnboarding()) return;
  HasSpun() && !busy->IsSet() ? Accept() : void(DoClose());
}

Task<> RouletteUI::DoClose() {
  if (busy->IsSet()) GameServices::GetService<SignalDispatcher>().Dispatch(RouletteLeaveSpinSignal{renewal});
  const Subscription closing = busy->Hold();
  popUpAnimator->SetTrigger("Exit");
  co_await Seconds(Theme::PopupExit);
  System<Scenes>().UnloadSceneOf(GetObject());
}

namespace {

constexpr float PanelHeight = 926, WheelSize = 630;

const AnimatorController PanelMotion{
    .States = {{.Name = "Show", .Length = 0.4, .Moves = {SlideYFrom(-PanelHeight, 0, Ease::OutBack)}},
               {.Name = "Exit", .Length = 0.4, .Moves = {SlideYTo(-PanelHeight - 200, Ease::InCubic)}}}};

const AnimatorController PointerMotion{
    .States = {{.Name = "Rest", .Length = 0.2, .Moves = {RotateTo(0)}},
               {.Name = "Tick", .Length = 0.09, .Moves = {RotateTo(-16)}, .Loop = MoveLoop::BackAndForth}}};

const AnimatorController EnergyMotion{.States = {{.Name = "Hidden", .Moves = {FadeTo(0)}},
                                                 {.Name = "Down",
                                                  .Length = 1.2,
                                                  .Next = "Hidden",
                                                  .Moves = {SlideYFrom(160, -40, Ease::InQuad), FadeFrom(2, 0)}}}};

// Upright when it is under the pointer.
RouletteUI::Sector AddSector(Widget& wheel, int index) {
  Widget& sector = AddWidget<Widget>(wheel, "Sector" + std::to_string(index)).Filling();
  sector.GetObject().Rotation = -AngleOfSector(index);
  Label& value = AddOutlinedText(sector, "Value", "", 62).At(Anchor::Top, {0, -64}).Sized(230, 84);
  value.Style.wraps = false;
  return {value, AddProfitBadge(sector, "Profit", 58).At(Anchor::Top, {0, -150})};
}

void AddWheel(Widget& panel, RouletteUI& roulette) {
  Image& wheel = AddImage(panel, "Wheel", "Pawnshop/wheel").At(Anchor::Top, {0, -52}).Sized(WheelSize, WheelSize);
  wheel.GetObject().Position.y = -52 - WheelSize / 2;
  wheel.Pivot = Anchor::Center;
  for (int index = 0; index < SectorCount; ++index) roulette.sectors.push_back(AddSector(wheel, index));
  roulette.selfRectTransform = wheel.GetObject();
  Image& pointer = AddImage(panel, "Pointer", "Pawnshop/pointer").At(Anchor::Top, {0, 20}).Sized(130, 130);
  pointer.Pivot = {0.5f, 0.8f};
  pointer.GetObject().Position.y = -6;
  roulette.pointerAnimator = pointer.GetObject().Add<Animator>(PointerMotion);
}

Button& AddSpinButton(Widget& panel, std::string name, std::string_view pictureKey, int price) {
  Button& button = AddTallButton(panel, std::move(name), Localized("PawnShopSpinButton"), ButtonKind::Secondary);
  AddButtonLine(button, pictureKey, std::to_string(price));
  return button.At(Anchor::LowerLeft, {44, 44}).Sized(430, 176);
}

}  // namespace

void BuildRoulette(Object& root) {
  auto& roulette = root.Add<RouletteUI>();
  roulette.busy = root.Add<BusyFlag>();
  // The balances and the customer stay in sight.
  Box& shade = AddWidget<Box>(root, "Shade").Filling();
  shade.Size.y = -Theme::TopBarHeight;
  shade.GetObject().Position.y = -Theme::TopBarHeight / 2;
  shade.Style = {.top = {0, 0, 0, 0}, .bottom = Theme::Dim, .borderColor = {}};
  shade.CatchesTaps = true;

  Box& panel = AddWidget<Box>(root, "Panel").Across(Anchor::Bottom, PanelHeight + 60, 0, -60);
  panel.Style = Theme::Surface({Theme::Hex(0x8E2444), Theme::Hex(0x4A1430), Theme::Gold}, 80, 8, 24);
  panel.CatchesTaps = true;
  roulette.popUpAnimator = panel.GetObject().Add<Animator>(PanelMotion);
  Widget& content = AddWidget<Widget>(panel, "Content").Across(Anchor::Top, PanelHeight);
  AddWheel(content, roulette);

  const IPawnShopModel& model = Controller().Model();
  const int energy = model.GetNegotiationOvertaxRouletteEnergy();
  roulette.spinButton = AddSpinButton(content, "Spin", "energy", energy);
  roulette.spinHcButton = AddSpinButton(content, "SpinHc", "hardcurrency", model.GetNegotiationOvertaxRouletteRollHc());
  roulette.acceptButton = AddTallButton(content, "Accept", Localized("PawnShopAcceptButton"), ButtonKind::Primary)
                              .At(Anchor::LowerRight, {-44, 44})
                              .Sized(530, 176);
  for (const Ref<Button>& button : {roulette.spinButton, roulette.spinHcButton, roulette.acceptButton})
    button->IsCostly = true;
  roulette.offerTxt = AddButtonLine(*roulette.acceptButton, "softcurrency", "").Text;
  AddTutorialTarget(*roulette.spinButton, OnboardingElementType::PAWN_SHOP_SPIN_ROULETTE_BUTTON);
  AddTutorialTarget(*roulette.spinHcButton, OnboardingElementType::PAWN_SHOP_ROULETTE_BUTTON);
  AddTutorialTarget(*roulette.acceptButton, OnboardingElementType::PAWN_SHOP_ACCEPT_ROULETTE_OFFER_BUTTON);
  roulette.closeButton = AddCloseButton(content).At(Anchor::UpperRight, {-28, -28});

  IconLabel& cost = AddIconLabel(content, "Cost", "energy", "-" + std::to_string(energy), Theme::Huge, Theme::Gold);
  roulette.energyAnimator = cost.At(Anchor::LowerLeft, {120, 200}).GetObject().Add<Animator>(EnergyMotion);
}

}  // namespace Gavelon
