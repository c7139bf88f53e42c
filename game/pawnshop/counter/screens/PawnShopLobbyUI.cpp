#include "game/pawnshop/counter/screens/PawnShopLobbyUI.h"

#include <algorithm>
#include <utility>

#include "engine/core/Scenes.h"
#include "engine/core/Waits.h"
#include "engine/motion/Tween.h"
#include "framework/core/app/KvApp.h"
#include "framework/core/audio/IAudioManager.h"
#include "framework/core/persistence/KvPlayerPrefs.h"
#include "framework/services/localization/Localize.h"
#include "game/ads/IAdsService.h"
#include "game/core/api/ServerClock.h"
#include "game/core/audio/BgmManager.h"
#include "game/core/constants/AssetConstants.h"
#include "game/core/constants/PlayerPrefsConstants.h"
#include "game/core/constants/SceneNameConstants.h"
#include "game/core/lobby/screens/LobbyWidgets.h"
#include "game/core/popups/screens/BasicPopup.h"
#include "game/onboarding/screens/TutorialTarget.h"
#include "game/pawnshop/shop/PawnShopConfig.h"
#include "game/pawnshop/shop/PawnShopSignals.h"
#include "game/pawnshop/shop/screens/InventoryUI.h"
#include "game/pawnshop/shop/screens/TallButton.h"

namespace Gavelon {
namespace {

constexpr double FirstReloadDelay = 1, LongestReloadDelay = 60;
constexpr int HintsForShortStock = 4;  // in the life of the installation

IPawnShopController& Controller() { return GameServices::GetService<IPawnShopController>(); }
IPawnShopModel& RegisteredModel() { return GameServices::GetService<IPawnShopModel>(); }

double HurrySeconds() { return GameServices::GetService<PawnShopRepository>().GetConfig().queueReduceTimeSeconds; }

// Counts the calls, and says whether there have been enough of them.
bool HasSeenEnough(const char* hint) {
  const int seen = KvPlayerPrefs::GetOrDefault(hint, 0);
  if (seen >= HintsForShortStock) return true;
  KvPlayerPrefs::Set(hint, seen + 1);
  return false;
}

}  // namespace

void PawnShopLobbyUI::Started() {
  GameServices::GetService<BgmManager>().PlayCue(BGMFiles::PawnShop);
  auto& dispatcher = GameServices::GetService<SignalDispatcher>();
  dispatcher.AddListener<OnPawnShopPawnItemsSignal>(*this, [this] { Reload(); });
  dispatcher.AddListener<OnAdBecomeAvailableSignal>(*this, [this] { UpdateHurryAdButton(); });
  busy->Changed.Listen(*this, [this] { UpdateHurryAdButton(); });
  hurryAdButton->Clicked.Listen(*this, [this] { HurryQueue(); });
  freeBadgeAdButton->GetObject().SetActive(Controller().IsOnboarding());
  openPawnShopUIButton->Clicked.Listen(*this, [this] { OpenShelves(); });
  directSaleButton->OnClick.Listen(*this, [this] { OpenDirectSale(); });
  dispatcher.AddListener<SellItemsIapFinishedSignal>(*this, [this](const auto& sale) { ShowDirectSale(sale); });
  queueTimer->OnFinishTimer.Listen(*this, [this] { ReloadAfterCountdown(); });
  customerQueue->OnCustomerSelected.Listen(*this, [this](const std::string& timerId) {
    tablet->Show(timerId);
    vesk->Hide();
  });
  ListenToTablet();
  UpdateHurryAdButton();
  Reload();
}

void PawnShopLobbyUI::Destroyed() { GameServices::GetService<BgmManager>().StopCue(); }

void PawnShopLobbyUI::ListenToTablet() {
  tablet->OnStartedClaimOrRefuse.Listen(
      *this, [this](bool isRefused) { customerQueue->DeactivateCurrentCustomer(isRefused); });
  tablet->OnItemClaimed.Listen(*this, [this](bool isOvertax) {
    customerQueue->Pop(isOvertax ? PawnShopCustomerExitReaction::OVERTAX : PawnShopCustomerExitReaction::ACCEPT);
    tablet->Close();
    Reload();
  });
  tablet->OnItemRefused.Listen(*this, [this](const std::optional<PawnShopStatus>& status) {
    customerQueue->Pop(PawnShopCustomerExitReaction::REJECT);
    tablet->Close();
    if (status) UpdateTimer(status->queueExpiration);
  });
}

// ---- The state of the shop ----

void PawnShopLobbyUI::Reload(double delay) {
  reloading.Stop();
  reloading = FullUpdateQueue(delay);
}

Task<> PawnShopLobbyUI::FullUpdateQueue(double delay) {
  if (delay > 0) co_await Seconds(delay);
  try {
    UpdateQueue(co_await RegisteredModel().GetPawnShop());
  } catch (const RequestFailureException&) {
    // The model has reported it, and the router reopens the shop.
  }
}

void PawnShopLobbyUI::UpdateQueue(const PawnShopResponse& response) {
  AnimatePawnShopWarning(response.notEnoughItemsOnSale && response.hasExpired);
  customerQueue->Populate(response.pawnshop);
  CheckIfPlayerNeedHelp(response);
  UpdateTimer(response.pawnshop.queueExpiration);
}

void PawnShopLobbyUI::UpdateTimer(const std::optional<DateTime>& queueExpiration) {
  if (!queueExpiration || *queueExpiration > System<ServerClock>().UtcNow()) nextReloadDelay = 0;
  if (queueExpiration)
    queueTimer->UpdateTimer(*queueExpiration);
  else
    queueTimer->StopTimer();
  UpdateHurryAdButton();
}

void PawnShopLobbyUI::ReloadAfterCountdown() {
  UpdateHurryAdButton();
  const double next = std::clamp(2 * nextReloadDelay, FirstReloadDelay, LongestReloadDelay);
  Reload(std::exchange(nextReloadDelay, next));
}

// ---- The video that brings the next customer sooner ----

void PawnShopLobbyUI::UpdateHurryAdButton() {
  const bool canHurry = Controller().CanShowQueueHurryAd() && queueTimer->IsTimerSet();
  hurryAdButton->Interactable = !busy->IsSet() && (canHurry || Controller().IsOnboarding());
  if (!hurryAdButton->Interactable || std::exchange(hasShownHurryOffer, true)) return;
  Controller().Model().LogHurryVirtualOfferAnalytics();
}

Task<> PawnShopLobbyUI::HurryQueue() {
  KvApp::Audio().PlaySound("sfx_button_select");
  Subscription watching = busy->Hold();
  const Task<bool> ad = Controller().ShowQueueHurryAd();
  const auto hurrying = Controller().Model().HurryQueueTimer(ad);  // goes on if the counter closes during the ad
  const bool isRewarded = co_await ad;
  watching.Cancel();
  if (!isRewarded) {
    ShowPopup(SceneNameConstants::PopupAdFailure);
    co_return;
  }
  const OnHurryConfirmationOpenedSignal confirmation{
      .TextLocale = "Pawnshop2Ad4", .DiscountedTime = HurrySeconds(), .IsOnboarding = Controller().IsOnboarding()};
  ShowPopup(SceneNameConstants::PopupHurryAdConfirmation, confirmation);
  RegisteredModel().LogHurryVirtualTransactionAnalytics();
  try {
    if (const auto response = co_await hurrying) UpdateQueue(*response);
  } catch (const RequestFailureException&) {
    UpdateHurryAdButton();  // the model has reported the failure
  }
}

// ---- Stock ----

void PawnShopLobbyUI::CheckIfPlayerNeedHelp(const PawnShopResponse& response) {
  if (Controller().IsOnboarding()) return;
  const bool isNothingOnSale = response.pawnshop.itemStatusesQueue.empty() && response.hasExpired;
  if (!response.notEnoughItemsOnSale)
    vesk->Hide();
  else if (isNothingOnSale)
    vesk->Show("PawnshopShopVeskHelperCase1");
  else if (!HasSeenEnough(PlayerPrefsConstants::PAWNSHOP_ONBOARDING_VESK_HELP_CASE2))
    vesk->Show("PawnshopShopVeskHelperCase2");
  else
    vesk->Hide();
}

void PawnShopLobbyUI::AnimatePawnShopWarning(bool isNeeded) {
  Object& warning = openPawnShopUIButtonWarning->GetObject();
  warningTween.Kill();
  warning.Scale = {1, 1, 1};
  warning.SetActive(isNeeded);
  if (isNeeded) warningTween = TweenTo(*this, warning, &Object::Scale, {1.7f, 1.7f, 1}, 0.3).BackAndForth(8);
}

void PawnShopLobbyUI::OpenShelves() {
  KvApp::Audio().PlaySound("sfx_button_select");
  GameServices::GetService<SignalDispatcher>().Dispatch<PawnShopSeeAllItemsSignal>();
  vesk->Hide();
  if (!System<Scenes>().IsLoadedOrLoading(SceneNameConstants::PawnShopUI))
    System<Scenes>().LoadAdditive(SceneNameConstants::PawnShopUI);
}

// ---- The direct sale ----

void PawnShopLobbyUI::OpenDirectSale() {
  KvApp::Audio().PlaySound("sfx_button_select");
  vesk->Hide();
  ShowPopup(SceneNameConstants::SellItemsIAPSceneUI);
}

void PawnShopLobbyUI::ShowDirectSale(const SellItemsIapFinishedSignal& sale) {
  KvApp::Audio().PlaySound("sfx_claim_sold_all");
  KvApp::Audio().PlaySound("sfx_pawn_item_sell_sell");
  if (sale.softCurrency > 0) tablet->claimAnimView->Play(sale.softCurrency);  // 0: the coins had come before
  AnnounceTrophies(sale.rankProgression, System<Clock>().GameTime());
  if (auto* picker = System<Scenes>().FindFirst<InventoryUI>()) picker->Close();  // it may list what has been sold
}

// ---- The scene ----

namespace {

Image& AddScenery(Widget& shop, std::string name, std::string_view pictureKey) {
  Image& picture = AddImage(shop, std::move(name), pictureKey).Filling();
  picture.Style.keepsAspect = false;
  return picture;
}

// On the front of the counter.
void AddCounterButtons(Widget& shop, PawnShopLobbyUI& counter) {
  Stack& row = AddRow(shop, "Buttons", 226).Across(Anchor::Bottom, 226, Theme::Gap, Theme::Gap);
  counter.hurryAdButton =
      AddTallButton(row, "Hurry", Localized("Pawnshop2Ad3", HurrySeconds()), ButtonKind::Secondary).Sized(0, 226);
  counter.hurryAdButton->IsCostly = true;
  AddButtonPicture(*counter.hurryAdButton, "video");
  Label& free = AddBadge(*counter.hurryAdButton, "Free");
  Localize(free, "PriceFree");
  counter.freeBadgeAdButton = *free.GetObject().Parent()->GetWidget();
  counter.freeBadgeAdButton->Sized(150, 64);

  counter.directSaleButton = AddDirectSaleButton(row);

  counter.openPawnShopUIButton =
      AddTallButton(row, "Shelves", Localized("PawnShopShelves"), ButtonKind::Primary).Sized(0, 226);
  AddButtonPicture(*counter.openPawnShopUIButton, "Pawnshop/stocked-shelf");
  Label& warning = AddBadge(*counter.openPawnShopUIButton, "Warning", "!");
  counter.openPawnShopUIButtonWarning = *warning.GetObject().Parent()->GetWidget();
  counter.openPawnShopUIButtonWarning->GetObject().SetActive(false);
  AddTutorialTarget(*counter.hurryAdButton, OnboardingElementType::PAWN_SHOP_HURRY_BUTTON);
  AddTutorialTarget(*counter.openPawnShopUIButton, OnboardingElementType::PAWN_SHOP_SEE_ITEMS);
}

}  // namespace

void BuildPawnShopLobby(Object& root) {
  auto& counter = root.Add<PawnShopLobbyUI>();
  counter.busy = root.Add<BusyFlag>();
  Widget& shop = AddSubScreen(root, "Shop");
  shop.ClipsChildren = true;

  AddScenery(shop, "Room", "Pawnshop/room").CatchesTaps = true;
  counter.queueTimer = AddQueueTimer(shop);
  counter.queueTimer->GetObject().GetWidget()->At(Anchor::Center, {-352, 560});
  Widget& queue = AddWidget<Widget>(shop, "Queue").Filling();
  counter.customerQueue = queue.GetObject().Add<PawnShopCustomersQueueUI>();
  AddScenery(shop, "Desk", "Pawnshop/desk").BlocksTaps = false;
  AddCounterButtons(shop, counter);
  counter.vesk = AddShopAssistant(shop);
  counter.tablet = AddTablet(shop);
  counter.tablet->busy = counter.busy;
  counter.tablet->claimAnimView = AddClaimAnimView(shop);
}

}  // namespace Gavelon
