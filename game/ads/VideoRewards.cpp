#include "game/ads/VideoRewards.h"

#include "game/ads/IAdsService.h"
#include "game/core/api/GameApiClient.h"
#include "game/core/currencies/CurrencyModel.h"

namespace Gavelon {

Task<bool> VideoRewards::WatchVideoForCoins() {
  auto& ads = GameServices::GetService<IAdsService>();
  // A player who can't afford a match doesn't get back to the loading sequence, which would repeat a failed load.
  if (!ads.CanShowVideoAd()) ads.RequestRewardedVideoAd();
  if (!co_await ads.ShowRewardedVideo("")) co_return false;
  co_await api.ClaimVideoAdReward();
  currencyModel.InvalidateCache();
  co_await currencyModel.DispatchBalances();
  co_return true;
}

}  // namespace Gavelon
