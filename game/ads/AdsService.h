#pragma once

#include <string>

#include "framework/core/signals/SignalDispatcher.h"
#include "game/ads/Aurvex.h"
#include "game/ads/IAdsService.h"

namespace Gavelon {

// Has one ad unit of each kind, whose ids are in the build's configuration. It has no ads until it gets its adapters.
class AdsService final : public IAdsService, public Owner {
 public:
  explicit AdsService(SignalDispatcher& dispatcher);

  // An adapter must outlive the service.
  void SetRewardedProvider(Aurvex::IRewardedAdapter& adapter);
  void SetInterstitialProvider(Aurvex::IInterstitialAdapter& adapter);

  const std::string& RewardedAdUnitId() const { return rewarded.id; }
  const std::string& InterstitialAdUnitId() const { return interstitial.id; }

  void RequestRewardedVideoAd() override { Request(rewarded); }
  bool CanShowVideoAd() const override { return rewarded.IsReady(); }
  Task<bool> ShowRewardedVideo(std::string gameLocation) override;

  void RequestInterstitialAd() override { Request(interstitial); }
  bool CanShowInterstitialAd() const override { return interstitial.IsReady(); }
  void ShowInterstitialVideo(const std::string& gameLocation) override;

  Event<> OnRewardedAdReceivedReward;
  Event<> OnRewardedAdDismissed;  // closed without a reward so far, or not displayed at all

 private:
  struct AdUnit {
    bool IsReady() const { return adapter && adapter->IsReady(id); }
    // These three log why they return false.
    bool CheckAdapter() const;
    bool CheckReady() const;
    bool TryShow(const std::string& gameLocation) const;

    const char* kind;  // for the log
    std::string id;
    Aurvex::IAdAdapter* adapter = nullptr;
    int pendingRequests = 0;
  };

  void Attach(AdUnit& unit, Aurvex::IAdAdapter& adapter);
  static void Request(AdUnit& unit);
  Task<> RequestNextVideoAfterGracePeriod();
  Task<> ShowInterstitialAfterVideo(std::string gameLocation);

  SignalDispatcher& signalDispatcher;
  AdUnit rewarded;
  AdUnit interstitial;
};

// Starts the mediation with the player's stored consent, and registers the IAdsService. The service gets its adapters
// when the mediation has started.
void InitAdsService(SignalDispatcher& dispatcher);

}  // namespace Gavelon
