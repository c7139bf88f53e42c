#include "game/pawnshop/haul/screens/HaulUI.h"

#include "engine/core/Waits.h"
#include "engine/data/Rounding.h"
#include "framework/core/app/KvApp.h"
#include "framework/core/async/Patience.h"
#include "framework/core/audio/IAudioManager.h"
#include "framework/core/logging/KvDebug.h"
#include "framework/core/signals/GameServices.h"
#include "framework/core/signals/SignalBoard.h"
#include "framework/core/signals/SignalDispatcher.h"
#include "framework/core/ui/KvBackKeyManager.h"
#include "framework/services/localization/Localize.h"
#include "game/ads/IAdsService.h"
#include "game/core/constants/SceneNameConstants.h"
#include "game/core/currencies/CurrencyModel.h"
#include "game/core/popups/screens/BasicPopup.h"
#include "game/core/popups/screens/NoCurrencyPopup.h"
#include "game/core/router/RouterService.h"
#include "game/onboarding/OnboardingDAO.h"
#include "game/pawnshop/haul/HaulController.h"
#include "game/pawnshop/haul/HaulRules.h"
#include "game/pawnshop/haul/screens/HaulPopups.h"
#include "game/pawnshop/stock/Stacks.h"

namespace Gavelon {
namespace {

// The marks of the timeline, in seconds. The truck waits at `Arrived`.
namespace At {
constexpr double Arrived = 2.1, BoxesLand = 2.5, Leaves = 3.4, Gone = 5.2;
}

constexpr double SecondsBetweenBoxes = 0.09;

HaulController& Controller() { return GameServices::GetService<HaulController>(); }

int PercentOf(double modifier) { return RoundHalfAwayFromZero(modifier * 100); }

bool KnowsPawnShop() {
  return GameServices::GetService<OnboardingDAO>().HasFinishedOnboarding() ||
         KvPlayerPrefs::GetOrDefault(PlayerPrefsConstants::HAS_SHOWN_PAWNSHOP_ONBOARDING, false);
}

}  // namespace

void HaulUI::SetYardHeight(float visible) {
  yard->GetObject().Position.y = YardHeight - visible;
  panel->Size.y = -visible;
  panel->GetObject().Position.y = -visible / 2;
}

void HaulUI::Created() {
  if (const auto opened = GameServices::GetService<SignalBoard>().Consume<OnHaulOpenedSignal>()) signal = *opened;
  source = &Controller();
  if (signal.isOnboarding) source = tutorial.Get();
  KvBackKeyManager::Instance().RegisterRecurringBackKeyEvent(*this, [this] { HandleBackkey(); });
  for (Event<bool>* change : {&busy->Changed, &busy->LockChanged})
    change->Listen(*this, [this](bool) { UpdateButtons(); });
  GameServices::GetService<SignalDispatcher>().AddListener<OnAdBecomeAvailableSignal>(*this,
                                                                                      [this] { UpdateButtons(); });
}

void HaulUI::Started() {
  grid->SelectionChanged.Listen(*this, [this] { OnSelectionChanged(); });
  collectButton->Clicked.Listen(*this, [this] { OnCollectItemsClicked(); });
  haulSlotPurchase->purchaseButton->Clicked.Listen(*this, [this] { PurchaseSlots(); });
  sellButton->Clicked.Listen(*this, [this] { SellItems(false); });
  adButton->Clicked.Listen(*this, [this] { ShowVideoAd(); });
  adButton->GetObject().SetActive(signal.isOnboarding || HaulRemoteConfig::Current().ExtraProfitAdEnable);
  freeBadgeAdButton->SetActive(signal.isOnboarding);
  if (signal.isOnboarding) adButton->IsCostly = false;  // players end the speech with a tap here, and tap again
  UpdateButtons();
  signal.isOnboarding || !KnowsPawnShop() ? InitNoTransitionFastSell() : InitHaulTruck();
}

void HaulUI::Destroyed() {
  if (truckAudioLoop.IsPlaying()) truckAudioLoop.Stop();
  GameServices::GetService<SignalBoard>().Publish(OnHaulClosedSignal{hasMovedItems});
}

// ---- the truck ----

Task<> HaulUI::InitHaulTruck() {
  MarkTimeline();
  timeline->Play();
  animator->SetTrigger("Haul");
  std::vector<ItemData> stacks = co_await source->FetchInventory();
  if (stacks.empty()) co_return co_await ExitHaul();
  SortByValue(stacks);
  grid->MaxSelected = co_await Controller().AvailableSlotAmount();
  grid->Show(std::move(stacks));
  loading->SetActive(false);
  UpdateTruckSlotsText();
  haulSlotPurchase->UpdatePriceText(co_await Controller().GetUpgradeSlotsPrice());
  co_await Until([this] { return timeline->Speed() == 0; });
  SetState(HaulState::Collect);
  tutorial->RunHaulTruckOnboarding();
}

void HaulUI::MarkTimeline() {
  timeline->Mark(0, [this] {
    KvApp::Audio().PlaySound("sfx_haul_truck_arrive");
    truck->DriveTo(0, 1.8, Ease::OutQuad);
  });
  timeline->Mark(At::Arrived, [this] { OnTruckArrive(); });
  timeline->Mark(At::BoxesLand, [this] {
    if (!selectedItems.empty()) KvApp::Audio().PlaySound("sfx_haul_truck_boxes");
  });
  timeline->Mark(At::Leaves, [this] {
    KvApp::Audio().PlaySound("sfx_haul_truck_leave");
    truck->DriveTo(OffScreen, At::Gone - At::Leaves, Ease::InQuad);
  });
  timeline->Mark(At::Gone, [this] { FinishSelectionStage(); });
}

void HaulUI::OnTruckArrive() {
  timeline->SetSpeed(0);
  truckAudioLoop = KvApp::Audio().PlaySound("sfx_haul_truck_loop");
}

void HaulUI::DispatchTruck() {
  timeline->SetSpeed(1);
  truckAudioLoop.Stop();
  double delay = 0;
  for (const int index : grid->Selected()) {
    const Object* card = grid->itemGrid->CellAt(index);
    truck->Load(card ? card->GetWidget()->ScreenPosition() : grid->itemGrid->ScreenPosition(), delay);
    delay += SecondsBetweenBoxes;
  }
}

// ---- choosing ----

void HaulUI::OnSelectionChanged() {
  const bool isFull = std::ssize(grid->Selected()) == grid->MaxSelected;
  if (isFull) KvApp::Audio().PlaySound("sfx_haul_truck_full");
  ShowMoreSlots(isFull && !grid->OtherStacks().empty());
  UpdateTruckSlotsText();
}

void HaulUI::ShowMoreSlots(bool isNeeded) {
  if (HaulRemoteConfig::Current().SellSlotsEnabled) isNeeded ? haulSlotPurchase->Show() : haulSlotPurchase->Hide();
}

void HaulUI::UpdateTruckSlotsText() {
  const auto used = std::ssize(grid->Selected());
  Localize(*availableTruckSlotsText, "HaulSlotsFree", grid->MaxSelected - used, grid->MaxSelected);
  Localize(*truck->plate, "HaulSlotsLoaded", used, grid->MaxSelected);
}

Task<> HaulUI::PurchaseSlots() {
  const Subscription buying = busy->Hold();
  Subscription waiting = haulSlotPurchase->purchaseButton->ShowWaiting();
  const bool isBought = co_await Controller().BuyNewSlot(grid->MaxSelected);
  waiting.Cancel();
  if (isBought)
    co_await ShowBoughtSlots();
  else
    ShowPurchaseFailure({PriceKind::Gems, co_await Controller().GetUpgradeSlotsPrice()});
}

Task<> HaulUI::ShowBoughtSlots() {
  grid->MaxSelected = co_await Controller().AvailableSlotAmount();
  haulSlotPurchase->UpdatePriceText(co_await Controller().GetUpgradeSlotsPrice());
  ShowMoreSlots(false);
  UpdateTruckSlotsText();
  co_await ShowPopup(SceneNameConstants::HaulSlotBoughtPopup);
}

Task<> HaulUI::OnCollectItemsClicked() {
  KvApp::Audio().PlaySound("sfx_button_select");
  SetState(HaulState::Transition);
  Patience patience(BusyFlag::LongestLock);
  const auto slots = co_await patience.Await(Controller().SettledSlotAmount());
  if (!slots) co_return co_await ExitHaul();  // the truck waits for the next lobby
  if (*slots > grid->MaxSelected) {           // a purchase has worked without an answer
    SetState(HaulState::Collect);
    co_return co_await ShowBoughtSlots();
  }
  const int freeTruckSlots = grid->MaxSelected - static_cast<int>(grid->Selected().size());
  if (freeTruckSlots > 0 && !grid->OtherStacks().empty()) {
    const OnHaulConfirmationOpenedSignal question{freeTruckSlots};
    if (!co_await ShowPopup<bool>(SceneNameConstants::HaulConfirmationPopup, question))
      co_return SetState(HaulState::Collect);
  }
  DispatchTruck();
  CollectItems();
}

// From now on, the grid shows what will be sold.
void HaulUI::CollectItems() {
  selectedItems = grid->SelectedStacks();
  itemsToSell = grid->OtherStacks();
  grid->Show(itemsToSell);
  ShowMoreSlots(false);
  const int value = CalculatePrice(itemsToSell);
  Localize(*shareText, "HaulSellShare", value, PercentOf(source->SellModifier(false)));
  Localize(CaptionOf(*sellButton), "HaulSellButton", Truncate(source->SellModifier(false) * value));
  Localize(CaptionOf(*adButton), "HaulSellButtonADs", Truncate(source->SellModifier(true) * value));
}

// ---- selling ----

Task<> HaulUI::InitNoTransitionFastSell() {
  truck->GetObject().SetActive(false);
  HideCollecting();
  animator->SetTrigger("NoTransitionSell");
  const std::vector<ItemData> stacks = co_await source->FetchInventory();
  if (stacks.empty()) co_return co_await ExitHaul();
  loading->SetActive(false);
  grid->Show(stacks);
  CollectItems();
  salePanel->SetActive(true);
  if (signal.isOnboarding) tutorial->RunFastSellOnboarding();
  SetState(HaulState::Sell);
}

Task<> HaulUI::FinishSelectionStage() {
  if (itemsToSell.empty()) co_return co_await SellItems(false);
  co_await NextFrame();  // the animation begins in the same frame as the new layout
  HideCollecting();
  salePanel->SetActive(true);
  animator->SetTrigger("Sell");
  co_await Seconds(1);
  SetState(HaulState::Sell);
}

void HaulUI::HideCollecting() {
  SetYardHeight(LowYardHeight);
  Localize(*title, "HaulSellTitle");
  slotsRow->SetActive(false);
  collectButton->GetObject().SetActive(false);
}

Task<> HaulUI::ShowVideoAd() {
  if (signal.isOnboarding) {
    SellItems(true);
    co_return GameServices::GetService<SignalBoard>().Publish(OnHaulOnboardingCollectSignal{});
  }
  const Subscription watching = busy->Hold();
  if (co_await Controller().EarnBonus())
    co_await SellItems(true);
  else
    ShowPopup(SceneNameConstants::PopupAdFailure);
}

// Shows the balances even when the haul has closed before the response.
static Task<> ShowBalancesAfter(Task<std::optional<HaulSale>> selling) {
  co_await selling;
  co_await GameServices::GetService<CurrencyModel>().DispatchBalances();
}

Task<> HaulUI::SellItems(bool isAd) {
  const Subscription moving = busy->Hold();
  loading->SetActive(true);
  const auto selling = source->MoveItemsAndSellExcess(selectedItems, itemsToSell, isAd);
  ShowBalancesAfter(selling);
  Patience patience(BusyFlag::LongestLock);  // then the player goes on without the sale's result
  const auto sale = co_await patience.Await(selling);
  KvDebug::Log(Format("[HaulUI] OnMoveAndSellExcessComplete success={0}", sale.has_value()));
  loading->SetActive(false);
  SetState(HaulState::Transition);
  hasMovedItems = sale && !selectedItems.empty();
  if (sale && sale->Amount > 0) co_await ShowSale(*sale);
  co_await ExitHaul();
}

Task<> HaulUI::ShowSale(HaulSale sale) {
  Localize(*title, "HaulSellTitleWithPercent", PercentOf(sale.Multiplier));
  shareText->Alpha = 0;  // an ad may have brought more
  KvApp::Audio().PlaySound("sfx_claim_sold_item");
  co_await scToHudAnimation->Play(sale.Amount);
}

Task<> HaulUI::ExitHaul() {
  if (signal.source == OnHaulOpenedSignal::Results)
    co_return GameServices::GetService<RouterService>().OpenRouter(RoutingSource::ResultSend);
  animator->SetTrigger("Exit");
  co_await Seconds(ExitSeconds);
  System<Scenes>().UnloadSceneOf(GetObject());
}

// ---- what reacts ----

void HaulUI::SetState(HaulState state) {
  currentState = state;
  UpdateButtons();
}

void HaulUI::UpdateButtons() {
  const bool collects = currentState == HaulState::Collect && !busy->IsLocked();
  const bool sells = currentState == HaulState::Sell && !busy->IsSet();
  collectButton->Interactable = grid->CanSelect = collects;
  haulSlotPurchase->purchaseButton->Interactable = collects && !busy->IsSet();
  sellButton->Interactable = sells;
  adButton->Interactable = sells && (signal.isOnboarding || Controller().CanEarnBonus());
}

void HaulUI::HandleBackkey() {
  collectButton->Click();
  sellButton->Click();
}

}  // namespace Gavelon
