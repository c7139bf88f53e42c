#include "game/store/screens/StoreUI.h"

#include <algorithm>

#include "engine/core/Waits.h"
#include "engine/motion/Animator.h"
#include "framework/core/app/KvApp.h"
#include "framework/core/async/Patience.h"
#include "framework/core/audio/IAudioManager.h"
#include "framework/core/logging/KvDebug.h"
#include "framework/core/signals/GameServices.h"
#include "framework/core/signals/SignalDispatcher.h"
#include "framework/services/localization/Localize.h"
#include "framework/services/shop/KvShop.h"
#include "framework/services/shop/ShopManager.h"
#include "game/core/api/ServerClock.h"
#include "game/core/constants/ContentConstants.h"
#include "game/core/lobby/screens/LobbyWidgets.h"
#include "game/core/timers/TimerUtils.h"
#include "game/progression/gacha/screens/GachaReveal.h"
#include "game/store/OfferAnalytics.h"
#include "game/store/StoreController.h"
#include "game/store/screens/StoreBasicPopupUI.h"
#include "game/store/screens/StoreBundleUI.h"
#include "game/store/screens/StoreDetailUI.h"
#include "game/store/screens/StoreDivisorUI.h"

namespace Gavelon {
namespace {

constexpr float AwningHeight = 130;
constexpr float ShelfWidth = 960, TileHeight = 430;

const AnimatorController PageMotion{
    .States = {{.Name = "Arrive", .Length = 0.35, .Moves = {FadeFrom(0), SlideYFrom(-90, 0, Ease::OutCubic)}}}};
const AnimatorController AwningMotion{
    .States = {{.Name = "Unroll", .Length = 0.45, .Moves = {SlideYFrom(AwningHeight, 0, Ease::OutBack)}}}};

StoreController& Store() { return GameServices::GetService<StoreController>(); }
DateTime UtcNow() { return System<ServerClock>().UtcNow(); }

// Goes on when the store closes, but ends with the lobby. Returns whether the player has seen any chest.
Task<bool> OpenGachaReward(Ref<Object>, std::string chestId) {
  Patience patience;
  co_return co_await OpenAndRevealChests(patience, "StoreUI", std::move(chestId)) > 0;
}

Task<> ShowPurchase(Ref<Object> lobby, StorePurchaseResultSignal purchase) {
  const StoreItemConfig* offer = GameServices::GetService<StoreRepository>().FindConfig(purchase.Product);
  const auto chest = std::ranges::find(offer->Rewards, std::string_view(RewardTypes::GACHA), &RewardConfig::rewardType);
  const bool hasChest = purchase.Result == PurchaseCompleteResult::Success && chest != offer->Rewards.end();
  if (!hasChest || !co_await OpenGachaReward(lobby, chest->rewardId)) co_await ShowPurchaseResult(purchase);
}

// Three tiles stand in a row; one or two share its width.
Stack& AddShelf(Stack& page, std::size_t offers) {
  const auto columns = static_cast<float>(std::min<std::size_t>(offers, 3));
  const float width = (ShelfWidth + Theme::Tight) / columns - Theme::Tight;
  Stack& shelf = AddGrid(page, "Shelf", {width, TileHeight}, Theme::Tight);
  shelf.Surface = Theme::Surface(Theme::Kraft, Theme::PanelRadius, 6, 16);
  shelf.Padding = Theme::Gap;
  return shelf;
}

}  // namespace

void StoreUI::Started() {
  busy->Changed.Listen(*this, [this](bool isBusy) { storeRoot->IsFrozen = isBusy; });
  GameServices::GetService<SignalDispatcher>().AddListener<StorePurchaseResultSignal>(
      *this, [this](const StorePurchaseResultSignal& purchase) {
        if (purchase.Result == PurchaseCompleteResult::Success) RemoveBidder(purchase.Product);
        RefreshStore();
      });
  PopulateStore();
  RefreshDaily();
}

Task<> StoreUI::PopulateStore() {
  for (;;) {
    const bool hasPrices = KvShop::Shop().IsInitialized();  // the app store may connect late
    listed = co_await Store().GetStoreItemConfigs();
    const DateTime rebuild = NextRebuildOf(listed, UtcNow());
    ShowSections(rebuild);
    KvDebug::Log(Format("[StoreUI] Next PopulateStore refresh in {0} seconds.", (rebuild - UtcNow()).TotalSeconds()));
    // Compares dates in each frame, because a timer would stand still while the device sleeps.
    co_await Until([rebuild, hasPrices] { return UtcNow() > rebuild || KvShop::Shop().IsInitialized() != hasPrices; });
  }
}

// Removes a bidder at once, even after a late payment: until the server sends a new list, a tap would pay again.
void StoreUI::RemoveBidder(const std::string& product) {
  const auto isSold = [&](const StoreItemConfig& offer) {
    return offer.Id == product && offer.Type == StoreTypes::CHAR_BUNDLE;
  };
  if (std::erase_if(listed, isSold)) ShowSections(NextRebuildOf(listed, UtcNow()));
}

void StoreUI::ShowSections(DateTime rebuild) {
  const std::vector<StoreSection> sections = SectionsOf(listed);
  const float offset = storeRoot->Offset();
  storeItems.clear();
  storeRoot->GetObject().DestroyChildren();
  Stack& page = AddColumn(*storeRoot, "Sections", 0);
  page.GetObject().Add<Animator>(PageMotion);
  AddWidget<Widget>(page, "BelowAwning").Sized(0, AwningHeight - Theme::Gap);
  for (const StoreSection& section : sections) AddSection(page, section, rebuild);
  if (sections.empty()) AddParagraph(page, "Empty", Localized("StoreNoOffer"), Theme::Cream);
  storeRoot->SetOffset(offset);
}

void StoreUI::AddSection(Stack& page, const StoreSection& section, DateTime rebuild) {
  AddSectionSign(page, section);
  if (section.Offers.front().IsBundle()) return AddItem(AddBundleCard(page, section.Offers.front()), rebuild);
  Stack& shelf = AddShelf(page, section.Offers.size());
  for (const StoreItemConfig& offer : section.Offers) AddItem(AddOfferTile(shelf, offer), rebuild);
}

void StoreUI::AddItem(StoreItemUI& item, DateTime rebuild) {
  const StoreItemConfig& offer = item.ItemConfig;
  item.SetPurchasable(Store().CanBuy(offer.Id));
  item.purchaseButton->Clicked.Listen(item, [this, &item] { Buy(item); });
  if (item.infoButton) item.infoButton->Clicked.Listen(item, [&item] { ShowOfferDetails(item.ItemConfig); });
  storeItems.emplace_back(item);
  LogOfferView(offer, offer.Type == StoreTypes::DAILY ? rebuild : offer.EndDate, UtcNow());
}

void StoreUI::RefreshStore() {
  for (const Ref<StoreItemUI>& item : storeItems) item->SetPurchasable(Store().CanBuy(item->ItemConfig.Id));
}

Task<> StoreUI::RefreshDaily() {
  for (;; co_await TimerUtils::UntilNextUtcDay(*this)) RefreshStore();
}

// The result is shown while the screen is still busy. That leaves the back key to the popup or the reveal.
Task<> StoreUI::Buy(Ref<StoreItemUI> item) {
  if (busy->IsSet()) co_return;
  KvApp::Audio().PlaySound("sfx_button_select");
  const Subscription buying = busy->Hold();
  StorePurchaseResultSignal purchase{.Product = item->ItemConfig.Id};
  {
    const Subscription waiting = item->purchaseButton->ShowWaiting();
    purchase.Result = co_await Store().Buy(purchase.Product, *this);
  }
  co_await ShowPurchase(System<Scenes>().ActiveRoot(), purchase);
}

void BuildStore(Object& root) {
  auto& store = root.Add<StoreUI>();
  store.busy = root.Add<BusyFlag>();
  Widget& room = AddSubScreen(root, "Room");
  room.ClipsChildren = true;
  Image& wall = AddImage(room, "Wall", "Store/wall").Filling();
  wall.Style.keepsAspect = false;
  wall.CatchesTaps = true;

  store.storeRoot = AddScrollView(room, "Offers");
  AddSpinner(*store.storeRoot).GetObject().Position.y = -2 * AwningHeight;  // until the first page is built
  Image& awning = AddImage(room, "Awning", "Store/awning").Across(Anchor::Top, AwningHeight);
  awning.Style.keepsAspect = false;
  awning.GetObject().Add<Animator>(AwningMotion);
}

}  // namespace Gavelon
