#include "game/store/screens/StoreBasicPopupUI.h"

#include <algorithm>

#include "engine/core/Waits.h"
#include "engine/ui/ParticleBurst.h"
#include "framework/core/app/KvApp.h"
#include "framework/core/audio/IAudioManager.h"
#include "framework/core/signals/GameServices.h"
#include "framework/services/localization/Localize.h"
#include "game/core/constants/SceneNameConstants.h"
#include "game/core/popups/screens/BasicPopup.h"
#include "game/progression/rewards/RewardLook.h"

namespace Gavelon {
namespace {

using enum PurchaseCompleteResult;

struct Failure {
  PurchaseCompleteResult result;
  const char* textKey;
  const char* picture;
};

constexpr Failure Failures[] = {
    {Error, "StoreErrorGeneric", "shop"},  // first: also of every result that isn't listed
    {IapError, "StoreErrorIap", "shop"},
    {AdNotAvailable, "StoreErrorAdNotAvailable", "video"},
    {AdIncompleteView, "StoreErrorAdIncomplete", "video"},
    {NotEnoughCurrency, "NotEnoughCurrency", "Popups/empty_purse"},
    {PurchaseInProgress, "StoreErrorPurchaseInProgress", "clock"},
};

const Failure& FailureOf(PurchaseCompleteResult result) {
  const auto* failure = std::ranges::find(Failures, result, &Failure::result);
  return failure == std::end(Failures) ? Failures[0] : *failure;
}

auto ConsumeResult() { return GameServices::GetService<SignalBoard>().Consume<StorePurchaseResultSignal>(); }

Image& AddPicture(Stack& panel, std::string_view key) {
  Image& glow = AddImage(panel, "Glow", "Popups/glow").Sized(360, 300);
  return AddImage(glow, "Picture", key).Sized(260, 260);
}

void AddGoods(Stack& panel, const std::string& productId) {
  const StoreItemConfig* offer = GameServices::GetService<StoreRepository>().FindConfig(productId);
  if (!offer || offer->Rewards.empty()) return;
  Stack& goods = AddRow(panel, "Goods", 96);
  for (const RewardConfig& reward : offer->Rewards)
    if (const RewardLook look = LookOf(reward); look.IsShown())
      AddIconLabel(goods, reward.rewardId, look.Picture, look.Amount, Theme::Title);
}

Task<> Celebrate(Ref<Image> tick) {
  co_await Seconds(Theme::Smooth);  // the panel has arrived
  KvApp::Audio().PlaySound("sfx_collect_cash");
  PlayBurst(*tick, "Particles/confetti", Bursts::Confetti);
}

}  // namespace

Task<> ShowPurchaseResult(StorePurchaseResultSignal result) {
  const char* scene =
      result.Result == Success ? SceneNameConstants::PopupStoreSuccess : SceneNameConstants::PopupStoreFail;
  co_await ShowPopup(scene, std::move(result));
}

void BuildStoreSuccessPopup(Object& root) {
  const auto purchase = ConsumeResult();
  auto& popup = root.Add<BasicPopup>();
  Stack& panel = AddPopup(root, Localized("StoreSuccessTitle"));
  Image& tick = AddPicture(panel, "ok");
  if (purchase) AddGoods(panel, purchase->Product);
  const bool isSale = purchase && purchase->IsDirectSale;
  AddParagraph(panel, "Message", Localized(isSale ? "PawnShopDirectSaleSold" : "StoreSuccess"));
  popup.okButton = AddButton(panel, "Ok", Localized("ButtonOk"));
  Celebrate(tick);
}

void BuildStoreFailPopup(Object& root) {
  const auto purchase = ConsumeResult();
  const Failure& failure = FailureOf(purchase ? purchase->Result : Error);
  auto& popup = root.Add<BasicPopup>();
  Stack& panel = AddPopup(root, Localized("StoreFailTitle"));
  AddPicture(panel, failure.picture);
  AddParagraph(panel, "Message", Localized(failure.textKey));
  popup.okButton = AddButton(panel, "Ok", Localized("ButtonOk"));
}

}  // namespace Gavelon
