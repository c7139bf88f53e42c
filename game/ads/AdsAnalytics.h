#pragma once

#include <exception>
#include <optional>
#include <stdexcept>
#include <string>
#include <utility>

#include "game/ads/AdTypes.h"

namespace Gavelon {

// An exception that carries the ad network's own error code into the analytics.
struct AdNetworkException : std::runtime_error {
  AdNetworkException(const std::string& message, std::string errorCode)
      : std::runtime_error(message), ErrorCode(std::move(errorCode)) {}

  std::string ErrorCode;
};

// Sends the "kv_ads_" events, which follow an ad from its load to its show. The table in the source file says which of
// the values each event takes.
//
//   AdsAnalytics::Log(AdsAnalytics::AdLoadRequest, {.adType = AdTypes::Rewarded, .actualLocation = placementId});
struct AdsAnalytics {
  enum EventKind {
    AdPreLoadStarted,
    AdLoadRequest,
    AdLoadCompleted,
    AdLoadDenied,
    AdImpressionRequested,
    AdImpressionAvailable,
    AdImpression,
    AdLostImpression,
    AdImpressionClicked,
    AdImpressionNetworkError,
  };

  struct Values {
    AdTypes adType = AdTypes::Interstitial;
    std::string actualLocation;  // the placement id
    std::string gameLocation;
    std::string id = NewId();  // of the load request or the impression
    bool adAvailable = false;
    bool aborted = false;
    std::optional<double> loadTime;  // in milliseconds
    // The ads of this kind before this one: in the session, there at this placement, and since the installation.
    int sessionOrder = 0;
    int sessionLocationOrder = 0;
    int userOrder = 0;
    std::exception_ptr networkException;
  };

  static void Log(EventKind kind, const Values& values);
  static std::string NewId();
};

}  // namespace Gavelon
