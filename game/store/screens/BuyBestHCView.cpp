#include "game/store/screens/BuyBestHCView.h"

#include <optional>
#include <utility>

#include "engine/core/Waits.h"
#include "framework/core/app/KvApp.h"
#include "framework/core/audio/IAudioManager.h"
#include "framework/core/signals/GameServices.h"
#include "framework/core/signals/SignalDispatcher.h"
#include "framework/services/localization/Localize.h"
#include "game/core/constants/ContentConstants.h"
#include "game/core/constants/SceneNameConstants.h"
#include "game/core/currencies/CurrencyAmounts.h"
#include "game/core/popups/screens/BasicPopup.h"
#include "game/core/popups/screens/BuyCurrencyPopup.h"
#include "game/core/screens/BusyFlag.h"
#include "game/progression/rewards/RewardLook.h"
#include "game/store/StoreController.h"
#include "game/store/screens/StoreBasicPopupUI.h"
#include "game/store/screens/StoreItemUI.h"

namespace Gavelon {
namespace {

const char* PackTypeOf(const std::string& currency) {
  if (currency == CurrencyAmounts::HardCurrencyString) return StoreTypes::HCPACK;
  if (currency == CurrencyAmounts::SoftCurrencyString) return StoreTypes::SCPACK;
  return "";
}

class BuyBestHCView final : public BasicPopup {
 public:
  Ref<BusyFlag> busy;

  void Started() override;
  Task<> Buy(Ref<StoreItemUI> tile);

 protected:
  Task<> DoClose() override;

 private:
  Task<> CloseAfter(StorePurchaseResultSignal late);

  std::optional<StorePurchaseResultSignal> bought;
};

void BuyBestHCView::Started() {
  BasicPopup::Started();
  GameServices::GetService<SignalDispatcher>().AddListener<StorePurchaseResultSignal>(*this, [this](const auto& late) {
    if (late.IsLate && late.Result == PurchaseCompleteResult::Success) CloseAfter(late);
  });
}

// A payment that was given up has arrived after all. The popup closes, so that its opener looks at the balances again
// before the player pays a second time.
Task<> BuyBestHCView::CloseAfter(StorePurchaseResultSignal late) {
  bought = std::move(late);
  co_await Seconds(0.2);  // the lobby says what has arrived
  co_await Until([] { return !System<Scenes>().IsLoadedOrLoading(SceneNameConstants::PopupStoreSuccess); });
  if (!busy->IsSet()) Close();
}

Task<> BuyBestHCView::Buy(Ref<StoreItemUI> tile) {
  if (busy->IsSet()) co_return;
  KvApp::Audio().PlaySound("sfx_button_select");
  const Subscription buying = busy->Hold();
  const Subscription waiting = tile->purchaseButton->ShowWaiting();
  StorePurchaseResultSignal purchase{.Product = tile->ItemConfig.Id};
  purchase.Result = co_await GameServices::GetService<StoreController>().Buy(purchase.Product, *this);
  if (purchase.Result == PurchaseCompleteResult::Success)
    bought = purchase;
  else
    co_await ShowPurchaseResult(purchase);
  if (bought) Close();
}

// Reports the purchase only when this popup has gone, because its opener then repeats the purchase that was too dear.
Task<> BuyBestHCView::DoClose() {
  co_await Leave();
  if (bought) GameServices::GetService<SignalBoard>().Publish(BuyHcSignal{*bought});
  RemoveScene();
}

void AddPack(Stack& panel, BuyBestHCView& popup, const StoreItemConfig& pack) {
  Widget& place = AddWidget<Widget>(panel, "Offer").Sized(560, 640);
  StoreItemUI& tile = AddOfferTile(place, pack);
  tile.purchaseButton->Across(Anchor::Top, Theme::ButtonHeight + Theme::ButtonDepth);
  tile.purchaseButton->Clicked.Listen(popup, [&popup, &tile] { popup.Buy(tile); });
}

void AddNoOffer(Stack& panel) {
  AddImage(panel, "Purse", "Popups/empty_purse").Sized(380, 380);
  AddParagraph(panel, "Message", Localized("StoreNoOffer"));
}

}  // namespace

void BuildBuyCurrencyPackPopup(Object& root) {
  const auto shortfall = GameServices::GetService<SignalBoard>().Consume<Shortfall>();
  const RewardConfig missing = shortfall ? shortfall->Missing : RewardConfig();
  const auto pack =
      GameServices::GetService<StoreController>().GetBestStoreItemPack(missing, PackTypeOf(missing.rewardId));

  auto& popup = root.Add<BuyBestHCView>();
  Stack& panel = AddPopup(root, Localized("StoreShortTitle"));
  if (missing.amount > 0 && pack)
    AddIconLabel(panel, "Missing", LookOf(missing).Picture, Localized("StoreMissing", missing.amount), Theme::Heading);
  pack ? AddPack(panel, popup, *pack) : AddNoOffer(panel);
  popup.okButton = AddCloseButton(panel);
  popup.busy = root.Add<BusyFlag>();
  popup.busy->LockChanged.Listen(popup, [&popup](bool isLocked) { popup.okButton->Interactable = !isLocked; });
}

}  // namespace Gavelon
