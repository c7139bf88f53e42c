#include "game/ads/AdsService.h"

#include <memory>
#include <optional>
#include <utility>

#include "engine/core/Clock.h"
#include "engine/core/Console.h"
#include "engine/core/Waits.h"
#include "engine/data/Format.h"
#include "framework/core/Settings.h"
#include "framework/core/app/KvApp.h"
#include "framework/core/logging/BuildConfig.h"
#include "framework/services/consent/IPrivacyPolicy.h"
#include "game/ads/SdkMediator.h"

namespace Gavelon {

// How long after the end of a video its reward still counts.
static constexpr double GracePeriod = 1;

bool AdsService::AdUnit::CheckAdapter() const {
  if (!adapter) LogError(Format("{0} Provider is not initialized!", kind));
  return adapter != nullptr;
}

bool AdsService::AdUnit::CheckReady() const {
  if (!CheckAdapter()) return false;
  const bool isReady = IsReady();
  if (!isReady) LogWarning("Do not have cached ad! " + id);
  return isReady;
}

bool AdsService::AdUnit::TryShow(const std::string& gameLocation) const {
  try {
    adapter->Show(id, gameLocation);
    return true;
  } catch (const std::exception& failure) {
    LogError(Format("Failed to open Video Ad! {0}", failure.what()));
    return false;
  }
}

AdsService::AdsService(SignalDispatcher& dispatcher)
    : signalDispatcher(dispatcher),
      rewarded{"Rewarded", BuildConfig::Get().rewardedAdUnitId},
      interstitial{"Interstitial", BuildConfig::Get().interstitialAdUnitId} {}

void AdsService::SetRewardedProvider(Aurvex::IRewardedAdapter& adapter) {
  Attach(rewarded, adapter);
  adapter.OnRewarded.Listen(*this, [this] { OnRewardedAdReceivedReward(); });
  adapter.OnDismissed.Listen(*this, [this] { OnRewardedAdDismissed(); });
  adapter.OnShowFailed.Listen(*this, [this] { OnRewardedAdDismissed(); });
}

void AdsService::SetInterstitialProvider(Aurvex::IInterstitialAdapter& adapter) {
  Attach(interstitial, adapter);
  adapter.OnShowFailed.Listen(*this, [](const std::string& placementId, const Aurvex::AurvexException& error) {
    LogError(Format("Failed to display Interstital: {0}{1}", error.ToString(), placementId));
  });
}

void AdsService::Attach(AdUnit& unit, Aurvex::IAdAdapter& adapter) {
  unit.adapter = &adapter;
  adapter.OnLoaded.Listen(*this, [this, &unit] {
    for (int requests = std::exchange(unit.pendingRequests, 0); requests > 0; --requests)
      signalDispatcher.Dispatch(OnAdBecomeAvailableSignal{unit.id});
  });
  adapter.OnLoadFailed.Listen(*this, [&unit] {
    for (; unit.pendingRequests > 0; --unit.pendingRequests) LogWarning("Could not cache ad! " + unit.id);
  });
}

void AdsService::Request(AdUnit& unit) {
  if (!unit.CheckAdapter()) return;
  ++unit.pendingRequests;
  unit.adapter->Load(unit.id);
}

Task<bool> AdsService::ShowRewardedVideo(std::string gameLocation) {
  if (!rewarded.CheckReady()) co_return false;
  std::optional<bool> success;  // empty until the video has ended
  const Subscription onDismissed = OnRewardedAdDismissed.Listen([&success] { success = false; });
  const Subscription onReward = OnRewardedAdReceivedReward.Listen([&success] { success = true; });
  if (!rewarded.TryShow(gameLocation)) {
    RequestNextVideoAfterGracePeriod();
    co_return false;
  }
  co_await Until([&success] { return success.has_value(); });
  co_await RequestNextVideoAfterGracePeriod();
  co_return success == true;
}

Task<> AdsService::RequestNextVideoAfterGracePeriod() {
  co_await RealSeconds(GracePeriod);
  RequestRewardedVideoAd();
}

void AdsService::ShowInterstitialVideo(const std::string& gameLocation) { ShowInterstitialAfterVideo(gameLocation); }

// A video earns its reward before the player closes it.
Task<> AdsService::ShowInterstitialAfterVideo(std::string gameLocation) {
  co_await Until([] { return !System<Clock>().IsHeld(); });
  if (!interstitial.CheckReady()) co_return;
  interstitial.TryShow(gameLocation);
  RequestInterstitialAd();
}

void InitAdsService(SignalDispatcher& dispatcher) {
  auto& mediator = GameServices::RegisterService<SdkMediator>(std::make_unique<SdkMediator>(SdkMediator::Settings{
      .sdkKey = SecretSetting("adsMediationKey"), .hasUserConsent = KvApp::PrivacyPolicy().HasConsented()}));
  auto& ads = GameServices::RegisterService<Aurvex::Ads>(std::make_unique<Aurvex::Ads>());
  auto& service = GameServices::RegisterService<IAdsService>(std::make_unique<AdsService>(dispatcher));
  ads.OnInitialized.Listen(service, [&mediator, &service] {
    GameServices::RegisterService<Aurvex::IRewardedAdapter>(mediator.Rewarded);
    service.SetRewardedProvider(mediator.Rewarded);
    GameServices::RegisterService<Aurvex::IInterstitialAdapter>(mediator.Interstitial);
    service.SetInterstitialProvider(mediator.Interstitial);
  });
  ads.Initialize(mediator);
}

}  // namespace Gavelon
