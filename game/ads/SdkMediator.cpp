#include "game/ads/SdkMediator.h"

#include <utility>

#include "engine/core/Runtime.h"
#include "framework/core/app/KvApp.h"

namespace Gavelon {

static constexpr std::size_t TimestampsPerPlacement = 10;

SdkMediator::SdkMediator(Settings itsSettings) : settings(std::move(itsSettings)) {}

void SdkMediator::Initialize() {
  try {
    StartNetwork();
    counters.emplace(TimestampsPerPlacement, KvApp::Session());
    Interstitial.Initialize(*counters);
    Rewarded.Initialize(*counters);
    // Last, so that a start that has failed half-way is never reported as a success.
    System<Vendors::IAdNetwork>().Started.Listen(*this, [this] { OnInitialized(); });
  } catch (const std::exception&) {
    OnInitializeFailed({Aurvex::AurvexErrors::MediatorInitializationProgrammingError,
                        "Unexpected error while initializing SDK Mediator.", "", std::current_exception()});
  }
}

void SdkMediator::StartNetwork() const {
  auto& network = System<Vendors::IAdNetwork>();
  network.SetKey(settings.sdkKey);
  network.SetVerbose(settings.verboseLogging);
  network.Start();
  network.SetConsent(settings.hasUserConsent);
  network.ForbidSaleOfData(settings.doNotSell);
  network.RestrictByAge(settings.isAgeRestrictedUser);
}

}  // namespace Gavelon
