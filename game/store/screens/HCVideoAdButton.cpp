#include "game/store/screens/HCVideoAdButton.h"

#include "engine/data/Json.h"
#include "framework/core/app/KvApp.h"
#include "framework/core/audio/IAudioManager.h"
#include "framework/core/logging/KvDebug.h"
#include "framework/core/signals/GameServices.h"
#include "framework/core/signals/SignalBoard.h"
#include "framework/services/localization/Localize.h"
#include "framework/services/remoteconfig/IRemoteConfig.h"
#include "game/core/constants/RemoteConfigKeys.h"
#include "game/core/lobby/screens/LobbyWidgets.h"
#include "game/core/timers/TimerUtils.h"
#include "game/store/StoreController.h"
#include "game/store/screens/StoreBasicPopupUI.h"

namespace Gavelon {

// Null, with a line in the log, when the offer that the button shall sell can't be shown.
static const StoreItemConfig* FindOffer(const std::string& productId) {
  const StoreItemConfig* offer = GameServices::GetService<StoreRepository>().FindConfig(productId);
  if (offer && !offer->Rewards.empty()) return offer;
  KvDebug::LogWarning(Format("The lobby's video button is hidden: productId={0} is unknown or empty.", productId));
  return nullptr;
}

void HCVideoAdButton::Started() {
  const JsonDocument config(KvApp::RemoteConfig().GetValue(RemoteConfigKeys::LobbyHCAd));
  const StoreItemConfig* offer = nullptr;
  if (config["IsActive"].Bool() && config["ProductId"]) offer = FindOffer(config["ProductId"].Text());
  if (!offer) return GetObject().SetActive(false);
  productId = offer->Id;
  Localize(*rewardAmountText, "LobbyVideoReward", offer->Rewards.front().amount);
  button->Clicked.Listen(*this, [this] {
    if (!purchase.IsRunning()) purchase = Buy();
  });
  RefreshDaily();
}

void HCVideoAdButton::Refresh() {
  if (!productId.empty()) button->Interactable = GameServices::GetService<StoreController>().CanBuy(productId);
}

Task<> HCVideoAdButton::RefreshDaily() {
  for (;; co_await TimerUtils::UntilNextUtcDay(*this)) Refresh();
}

Task<> HCVideoAdButton::Buy() {
  KvApp::Audio().PlaySound("sfx_button_select");
  StorePurchaseResultSignal bought{.Product = productId};
  bought.Result = co_await GameServices::GetService<StoreController>().Buy(productId, *this);
  Refresh();
  co_await ShowPurchaseResult(bought);
  if (bought.Result == PurchaseCompleteResult::Success)
    GameServices::GetService<SignalBoard>().Publish(BuyHcSignal{bought});
}

HCVideoAdButton& AddHCVideoAdButton(WidgetParent column) {
  using namespace Theme;
  Stack& offer = AddColumn(column, "VideoOffer", 2);
  auto& video = offer.GetObject().Add<HCVideoAdButton>();
  video.button = AddRoundButton(offer, "VideoForGems", "video");
  Box& plate = AddWidget<Box>(offer, "Plate").Across(Anchor::Top, 56, -10);
  plate.Style = Surface(Night, 28, 3);
  video.rewardAmountText = AddText(plate, "Reward", "", 28, Cream).Filling(8);
  video.rewardAmountText->Style.weight = FontWeight::Bold;
  video.rewardAmountText->Style.wraps = false;
  return video;
}

}  // namespace Gavelon
