#include "game/ads/SdkAdapter.h"

#include <functional>
#include <utility>

#include "engine/core/Console.h"
#include "engine/core/Runtime.h"

namespace Gavelon {

using Aurvex::AurvexErrors;
using Aurvex::AurvexException;

struct SdkAdapter::Kind {
  Vendors::AdFormat format;
  const char* loadError;
  const char* showError;
  const char* loadProgrammingError;
  const char* showProgrammingError;
};

const SdkAdapter::Kind SdkAdapter::RewardedKind = {
    Vendors::AdFormat::Rewarded, AurvexErrors::RewardedLoadError, AurvexErrors::RewardedShowError,
    AurvexErrors::RewardedLoadProgrammingError, AurvexErrors::RewardedShowProgrammingError};
const SdkAdapter::Kind SdkAdapter::InterstitialKind = {
    Vendors::AdFormat::Interstitial, AurvexErrors::InterstitialLoadError, AurvexErrors::InterstitialShowError,
    AurvexErrors::InterstitialLoadProgrammingError, AurvexErrors::InterstitialShowProgrammingError};

static AurvexException SdkError(const char* code, const char* message, const std::string& placementId, int sdkCode) {
  AurvexException error(code, message, placementId);
  error.InternalCode = std::to_string(sdkCode);
  return error;
}

SdkAdapter::SdkAdapter(AdTypes rewardedOrInterstitial)
    : adType(rewardedOrInterstitial),
      kind(adType == AdTypes::Rewarded ? RewardedKind : InterstitialKind),
      network(System<Vendors::IAdNetwork>()) {}

void SdkAdapter::Initialize(MediatorInfoState& counters) {
  sharedMediatorInfoState = counters;
  Vendors::AdReports& reports = network.ReportsOf(kind.format);
  reports.Loaded.Listen(*this, std::bind_front(&SdkAdapter::HandleLoaded, this));
  reports.LoadFailed.Listen(*this, std::bind_front(&SdkAdapter::HandleLoadFailed, this));
  reports.DisplayFailed.Listen(*this, std::bind_front(&SdkAdapter::HandleDisplayFailed, this));
  reports.Clicked.Listen(*this, std::bind_front(&SdkAdapter::HandleClicked, this));
  reports.Rewarded.Listen(*this, std::bind_front(&SdkAdapter::HandleRewarded, this));
  reports.Hidden.Listen(*this, std::bind_front(&SdkAdapter::HandleHidden, this));
}

// Each result has an id of its own.
AdsAnalytics::Values SdkAdapter::About(const std::string& placementId, const std::string& gameLocation) const {
  return {.adType = adType, .actualLocation = placementId, .gameLocation = gameLocation};
}

bool SdkAdapter::IsReady(const std::string& placementId) const { return network.IsReady(kind.format, placementId); }

void SdkAdapter::Load(const std::string& placementId) {
  try {
    AdsAnalytics::Log(AdsAnalytics::AdPreLoadStarted, About(placementId));
    network.Load(kind.format, placementId);
    AdsAnalytics::Log(AdsAnalytics::AdLoadRequest, About(placementId));
  } catch (const std::exception&) {
    OnLoadFailed(placementId, {kind.loadProgrammingError, "Exception while creating the load request.", placementId,
                               std::current_exception()});
  }
}

void SdkAdapter::Show(const std::string& placementId, const std::optional<std::string>& gameLocation) {
  lastRewardedDismissed = false;
  const AdsAnalytics::Values impression = About(placementId, gameLocation.value_or(placementId));
  try {
    AdsAnalytics::Log(AdsAnalytics::AdImpressionRequested, impression);
    IsReady(placementId) ? ShowReadyAd(impression) : AdsAnalytics::Log(AdsAnalytics::AdLostImpression, impression);
  } catch (const std::exception&) {
    AdsAnalytics::Values failure = About(placementId, impression.gameLocation);
    failure.networkException = std::current_exception();
    AdsAnalytics::Log(AdsAnalytics::AdImpressionNetworkError, failure);
    OnShowFailed(placementId, {kind.showProgrammingError, "Exception while creating the show request.", placementId,
                               failure.networkException});
  }
}

void SdkAdapter::ShowReadyAd(AdsAnalytics::Values impression) {
  MediatorInfoState& counters = *sharedMediatorInfoState;
  const std::string& placementId = impression.actualLocation;
  impression.sessionOrder = counters.GetAdsCountInSession(adType);
  impression.sessionLocationOrder = counters.GetAdsCountInSession(adType, placementId);
  impression.userOrder = counters.GetAdsCountInLifetime(adType);
  AdsAnalytics::Log(AdsAnalytics::AdImpressionAvailable, impression);
  network.Show(kind.format, placementId);
  AdsAnalytics::Log(AdsAnalytics::AdImpression, impression);
  // The ad is playing: counts that can't be saved must not cost the player its reward.
  Attempt("MediatorInfoState", [&] { counters.UpdateAdShowInfo(adType, placementId); });
}

void SdkAdapter::HandleLoaded(const std::string& placementId) {
  OnLoaded(placementId);
  AdsAnalytics::Values load = About(placementId);
  load.adAvailable = IsReady(placementId);
  AdsAnalytics::Log(load.adAvailable ? AdsAnalytics::AdLoadCompleted : AdsAnalytics::AdLoadDenied, load);
}

void SdkAdapter::HandleLoadFailed(const std::string& placementId, int sdkCode) {
  OnLoadFailed(placementId,
               SdkError(kind.loadError, "Mediation SDK returned an error trying to load an AD.", placementId, sdkCode));
  AdsAnalytics::Values load = About(placementId);
  load.adAvailable = IsReady(placementId);
  load.aborted = true;
  AdsAnalytics::Log(AdsAnalytics::AdLoadCompleted, load);
}

void SdkAdapter::HandleDisplayFailed(const std::string& placementId, int sdkCode) {
  lastRewardedDismissed = true;
  OnShowFailed(placementId,
               SdkError(kind.showError, "Mediation SDK returned an error trying to show an AD.", placementId, sdkCode));
}

void SdkAdapter::HandleClicked(const std::string& placementId) {
  OnClicked(placementId);
  AdsAnalytics::Log(AdsAnalytics::AdImpressionClicked, About(placementId, placementId));
}

void SdkAdapter::HandleRewarded(const std::string& placementId) {
  lastRewardedDismissed = true;
  OnRewarded(placementId);
}

void SdkAdapter::HandleHidden(const std::string& placementId) {
  if (adType == AdTypes::Rewarded && std::exchange(lastRewardedDismissed, true)) return;
  OnDismissed(placementId);
}

}  // namespace Gavelon
