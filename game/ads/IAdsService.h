#pragma once

#include <string>

#include "engine/core/Task.h"
#include "framework/core/signals/GameServices.h"
#include "game/Gavelon.h"

namespace Gavelon {

// An ad of either kind has finished loading. It is dispatched once for each request.
struct OnAdBecomeAvailableSignal {
  std::string AdLocation;  // the id of the ad unit
};

// The game's entry to advertising: rewarded videos, and interstitials between screens.
//
//   auto& ads = GameServices::GetService<IAdsService>();
//   if (co_await ads.ShowRewardedVideo(AdLocationConstants::HaulAdLocation)) co_await ClaimBonus();
//
// - Ads are loaded ahead of time: by the loading sequence, and after each show. A load that fails is not repeated until
//   the next request.
// - Await a video in a task of a model, so that its reward isn't lost when the screen closes.
// - The game location names the place in the analytics: see AdLocationConstants.
// - In a test, script the ads with Vendors::ScriptedAdNetwork, or tap the placeholder's "CloseAd".
class IAdsService {
 public:
  virtual ~IAdsService() = default;

  virtual void RequestRewardedVideoAd() = 0;
  virtual bool CanShowVideoAd() const = 0;
  // Whether the player has earned the reward. The result comes a second after the video has ended, because the network
  // may report the reward late. It is false at once when there is no video to show.
  virtual Task<bool> ShowRewardedVideo(std::string gameLocation) = 0;

  virtual void RequestInterstitialAd() = 0;
  virtual bool CanShowInterstitialAd() const = 0;
  virtual void ShowInterstitialVideo(const std::string& gameLocation) = 0;
};

struct AdLoader {
  static void RequestRewardedAd() { GameServices::GetService<IAdsService>().RequestRewardedVideoAd(); }
  static void RequestAds() {
    RequestRewardedAd();
    GameServices::GetService<IAdsService>().RequestInterstitialAd();
  }
};

}  // namespace Gavelon
