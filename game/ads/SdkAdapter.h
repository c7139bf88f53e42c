#pragma once

#include <optional>
#include <string>

#include "game/ads/AdsAnalytics.h"
#include "game/ads/Aurvex.h"
#include "game/ads/MediatorInfoState.h"
#include "vendors/ads/AdNetwork.h"

namespace Gavelon {

// Loads and shows the ads of one kind through the SDK, and reports each step to the analytics. Load and Show never
// throw, and nothing is retried.
class SdkAdapter final : public Aurvex::IRewardedAdapter, public Owner {
 public:
  explicit SdkAdapter(AdTypes rewardedOrInterstitial);

  // For the mediator, before any other call.
  void Initialize(MediatorInfoState& counters);

  void Load(const std::string& placementId) override;
  bool IsReady(const std::string& placementId) const override;
  void Show(const std::string& placementId, const std::optional<std::string>& gameLocation) override;

  Event<const std::string&> OnClicked;

 private:
  struct Kind;

  AdsAnalytics::Values About(const std::string& placementId, const std::string& gameLocation = {}) const;
  void ShowReadyAd(AdsAnalytics::Values impression);

  void HandleLoaded(const std::string& placementId);
  void HandleLoadFailed(const std::string& placementId, int sdkCode);
  void HandleDisplayFailed(const std::string& placementId, int sdkCode);
  void HandleClicked(const std::string& placementId);
  void HandleRewarded(const std::string& placementId);
  void HandleHidden(const std::string& placementId);

  static const Kind RewardedKind, InterstitialKind;

  AdTypes adType;
  const Kind& kind;
  Vendors::IAdNetwork& network;
  Ref<MediatorInfoState> sharedMediatorInfoState;
  bool lastRewardedDismissed = false;  // the current show has ended: by its reward, its closing or a failure
};

}  // namespace Gavelon
