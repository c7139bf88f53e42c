#include "game/pawnshop/counter/screens/PawnShopTabletUI.h"

#include <utility>

#include "engine/core/Waits.h"
#include "framework/core/app/KvApp.h"
#include "framework/core/audio/IAudioManager.h"
#include "framework/core/ui/KvBackKeyManager.h"
#include "framework/services/localization/Localize.h"
#include "game/core/constants/SceneNameConstants.h"
#include "game/core/currencies/CurrencyModel.h"
#include "game/core/popups/screens/PagedPopup.h"
#include "game/onboarding/screens/TutorialTarget.h"
#include "game/pawnshop/shop/PawnShopConfig.h"
#include "game/pawnshop/shop/PawnShopSignals.h"
#include "game/pawnshop/shop/screens/TallButton.h"
#include "game/progression/milestones/MilestoneSignals.h"

namespace Gavelon {
namespace {

constexpr double SlideSeconds = 0.5, EnergySeconds = 1.5, ClaimSeconds = 2;
constexpr float TabletHeight = 692, HiddenBelow = 60;

const AnimatorController EnergyMotion{
    .States = {{.Name = "Hidden", .Moves = {FadeTo(0)}},
               {.Name = "Up",
                .Length = 1.3,
                .Next = "Hidden",
                .Moves = {SlideYFrom(0, 330, Ease::OutCubic), ScaleFrom(0.4f), FadeFrom(2.5f, 0)}}}};

IPawnShopController& Controller() { return GameServices::GetService<IPawnShopController>(); }

}  // namespace

void PawnShopTabletUI::Started() {
  const auto close = [this] {
    KvApp::Audio().PlaySound("sfx_pawn_tablet_close");
    Close();
  };
  closeButton->Clicked.Listen(*this, close);
  backgroundCloseButton->Clicked.Listen(*this, close);
  overchargeOfferButton->Clicked.Listen(*this, [this] { OpenRoulette(); });
  acceptOfferButton->Clicked.Listen(*this, [this] { Sell(currentTimerId, false); });
  refuseOfferButton->Clicked.Listen(*this, [this] { Refuse(); });
  helpButton->Clicked.Listen(*this, [] {
    KvApp::Audio().PlaySound("sfx_generic_button");
    ShowPopup(SceneNameConstants::PopupOverchargeInfo);
  });
  auto& dispatcher = GameServices::GetService<SignalDispatcher>();
  dispatcher.AddListener<RouletteFinishSpinSignal>(*this, [this] { ShowOffer(); });
  dispatcher.AddListener<RouletteLeaveSpinSignal>(*this, [this](const auto& left) { AwaitOffer(left.Renewal); });
  dispatcher.AddListener<RouletteAcceptOfferSignal>(
      *this, [this](const RouletteAcceptOfferSignal& accepted) { Sell(accepted.SellTimerStatus.TimerId, true); });
}

void PawnShopTabletUI::Show(std::string timerId) {
  currentTimerId = std::move(timerId);
  ShowOffer();
  SetShown(true);
  closingByBackKey = KvBackKeyManager::Instance().RegisterBackKeyEvent([this] { Close(); });
  Slide(0);
  backgroundCloseButton->Interactable = false;  // so that a double tap on the customer doesn't close it again
  openCloseTween.OnComplete([this] { backgroundCloseButton->Interactable = true; });
}

void PawnShopTabletUI::Close() {
  SetEnabledButtons(false);
  closingByBackKey.Cancel();
  Slide(-TabletHeight - HiddenBelow);
  openCloseTween.OnComplete([this] { SetShown(false); });
}

void PawnShopTabletUI::SetShown(bool isShown) {
  backgroundCloseButton->GetObject().SetActive(isShown);
  tabletTransform->GetObject().SetActive(isShown);
}

void PawnShopTabletUI::Slide(float height) {
  openCloseTween.Kill();
  openCloseTween = TweenTo(*this, tabletTransform->GetObject(), &Object::Position, &Vector3::y, height, SlideSeconds)
                       .SetEase(Ease::OutCubic);
}

void PawnShopTabletUI::ShowOffer() {
  if (const auto stack = Controller().Model().GetTimerById(currentTimerId)) tabletItem->SetItem(*stack);
  SetEnabledButtons(renewal.IsFinished());
  SetWaiting(renewal.IsRunning());
}

// The player can decide when the new offer is there: any request would wait for it, and then sell at that price.
Task<> PawnShopTabletUI::AwaitOffer(Task<std::optional<SellTimerStatus>> spin) {
  renewal = std::move(spin);
  ShowOffer();
  co_await renewal;
  GameServices::GetService<SignalDispatcher>().Dispatch<RouletteFinishSpinSignal>();
}

// The tutorial's customer can't be refused.
void PawnShopTabletUI::SetEnabledButtons(bool enabled) {
  acceptOfferButton->Interactable = enabled;
  overchargeOfferButton->Interactable = enabled;
  refuseOfferButton->Interactable = enabled && !Controller().IsOnboarding();
}

void PawnShopTabletUI::SetWaiting(bool isWaiting) {
  energyLine->GetObject().SetActive(!isWaiting);
  spinner->GetObject().SetActive(isWaiting);
}

void PawnShopTabletUI::OpenRoulette() {
  KvApp::Audio().PlaySound("sfx_generic_button");
  const auto stack = Controller().Model().GetTimerById(currentTimerId);
  if (!stack || System<Scenes>().IsLoadedOrLoading(SceneNameConstants::PawnShopRoletteUI)) return;
  const RouletteOpenRequestSignal request{*stack};
  GameServices::GetService<SignalDispatcher>().Dispatch(request);
  System<Scenes>().LoadAdditive(SceneNameConstants::PawnShopRoletteUI, WithRecord(request));
}

Task<> AnnounceTrophies(RankProgression earned, double moneyStartsAt) {
  co_await Until([moneyStartsAt] { return System<Clock>().GameTime() >= moneyStartsAt + ClaimSeconds; });
  if (earned.trophiesEarned <= 0) co_return;
  if (const auto balances = co_await GameServices::GetService<CurrencyModel>().Get())
    GameServices::GetService<SignalDispatcher>().Dispatch(ProgressionTrophiesRankEarnedSignal{
        earned.trophiesEarned, earned.ranksEarned, balances->Trophies, balances->Rank});
}

// The top bar counts to the new balances, and the trophies follow.
static Task<> ShowEarnings(Task<std::optional<ClaimResult>> selling, double moneyStartsAt) {
  const auto sale = co_await selling;
  co_await GameServices::GetService<CurrencyModel>().DispatchBalances();
  co_await AnnounceTrophies(sale ? sale->rankProgression : RankProgression{}, moneyStartsAt);
}

Task<> PawnShopTabletUI::Sell(std::string timerId, bool isOvertax) {
  const auto stack = Controller().Model().GetTimerById(timerId);
  if (!stack || busy->IsSet()) co_return;
  const Subscription selling = busy->Hold();
  SetEnabledButtons(false);
  SetWaiting(true);
  OnStartedClaimOrRefuse(false);
  const double waiting = isOvertax ? 0 : EnergySeconds;
  Celebrate(stack->OfferValue, waiting);
  const auto claim = Controller().Model().ClaimSellV2(std::move(timerId));
  const Task<> earning = ShowEarnings(claim, System<Clock>().GameTime() + waiting);
  co_await claim;
  OnItemClaimed(isOvertax);
  co_await earning;
}

Task<> PawnShopTabletUI::Celebrate(int amount, double secondsForEnergy) {
  KvApp::Audio().PlaySound("sfx_claim_sold_all");
  if (secondsForEnergy > 0) {
    energyAnimator->SetTrigger("Up");
    co_await Seconds(secondsForEnergy);
    KvApp::Audio().PlaySound("sfx_claim_sold_all");
  }
  claimAnimView->Play(amount);
}

Task<> PawnShopTabletUI::Refuse() {
  Close();
  OnStartedClaimOrRefuse(true);
  KvApp::Audio().PlaySound("sfx_pawn_reject_offer");
  OnItemRefused(co_await Controller().Model().RefuseOffer(currentTimerId));
}

static Button& AddDecision(Widget& tablet, std::string name, std::string_view textKey, ButtonKind kind, float x,
                           float width) {
  return AddTallButton(tablet, std::move(name), Localized(textKey), kind)
      .At(Anchor::LowerLeft, {x, 44})
      .Sized(width, 176);
}

PawnShopTabletUI& AddTablet(WidgetParent counter) {
  Widget& place = AddWidget<Widget>(counter, "TabletPlace").Filling();
  auto& tablet = place.GetObject().Add<PawnShopTabletUI>();
  tablet.backgroundCloseButton = AddWidget<Button>(place, "Catcher").Filling();

  Box& body = AddWidget<Box>(place, "Tablet").Across(Anchor::Bottom, TabletHeight, 16, -TabletHeight - HiddenBelow);
  body.Style = Theme::Surface(Theme::Night, Theme::PanelRadius + 20, 6, 24);
  body.CatchesTaps = true;
  Box& screen = AddWidget<Box>(body, "Screen").Filling(22);
  screen.Style = Theme::Surface(Theme::Cardboard, Theme::PanelRadius, 4);
  tablet.tabletTransform = body;
  tablet.tabletItem = AddTabletItem(body);

  const int energyEarned = GameServices::GetService<PawnShopRepository>().GetConfig().energyEarned;
  const std::string energy = "+" + std::to_string(energyEarned);
  tablet.refuseOfferButton = AddDecision(body, "Refuse", "PawnShopRefuseButton", ButtonKind::Danger, 44, 264);
  tablet.overchargeOfferButton = AddDecision(body, "Haggle", "PawnShopHaggleButton", ButtonKind::Secondary, 332, 304);
  tablet.acceptOfferButton = AddDecision(body, "Accept", "PawnShopAcceptButton", ButtonKind::Primary, 660, 344);
  tablet.energyLine = AddButtonLine(*tablet.acceptOfferButton, "energy", energy);
  Spinner& spinner = AddSpinner(*tablet.acceptOfferButton).At(Anchor::Bottom, {0, 22}).Sized(64, 64);
  spinner.Dots = Theme::Teal.Bottom;
  tablet.spinner = spinner;
  tablet.helpButton = AddIconButton(body, "Help", "info", ButtonKind::Plain).At(Anchor::LowerLeft, {578, 170});
  tablet.helpButton->Sized(84, 84);
  tablet.closeButton = AddCloseButton(body).At(Anchor::UpperRight, {8, 24});  // within the screen
  AddTutorialTarget(body, OnboardingElementType::PAWN_SHOP_TABLET);
  AddTutorialTarget(*tablet.overchargeOfferButton, OnboardingElementType::PAWN_SHOP_OVERTAX_BUTTON);

  // It outlasts the tablet.
  IconLabel& gain = AddIconLabel(place, "Energy", "energy", energy, Theme::Huge, Theme::Gold);
  gain.At(Anchor::LowerRight, {-136, 130});
  gain.BlocksTaps = false;
  tablet.energyAnimator = gain.GetObject().Add<Animator>(EnergyMotion);
  tablet.SetShown(false);
  return tablet;
}

static void AddOverchargePage(PagedPopup& popup, std::string name, std::string_view pictureKey) {
  Stack& page = popup.AddPage(name);
  AddImage(page, "Picture", pictureKey).Sized(420, 420);
  AddText(page, "Text", Localized("PawnShop" + name), Theme::Heading).Size.y = 230;
}

void BuildOverchargeInfoPopup(Object& root) {
  PagedPopup& popup = AddPagedPopup(root, Localized("PawnShopHaggleButton"), 700);
  popup.playsBackSound = true;
  AddOverchargePage(popup, "HaggleInfo1", "Pawnshop/wheel");
  AddOverchargePage(popup, "HaggleInfo2", "energy");
  AddOverchargePage(popup, "HaggleInfo3", "Customers/Happy/c02");
}

}  // namespace Gavelon
