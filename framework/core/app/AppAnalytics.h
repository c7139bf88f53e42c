#pragma once

#include <boost/describe.hpp>

#include "engine/data/DateTime.h"
#include "framework/core/analytics/IAnalytics.h"
#include "framework/core/web/WebRequests.h"

namespace KvKit {

// The player's choice in the rating prompt.
enum class RatingValue { Rate = 0, Later = 1, Never = 2 };
BOOST_DESCRIBE_ENUM(RatingValue, Rate, Later, Never)

// The analytics events that the framework sends for every app.
class AppAnalytics {
 public:
  explicit AppAnalytics(IAnalytics& reportsTo) : analytics(reportsTo) {}

  void LogInstall(InternetStatus deviceStatus, bool resumedApp, TimeSpan loadingTime);
  void LogRating(RatingValue ratingOption);
  void LogSessionStart(InternetStatus deviceStatus, bool resumedApp, TimeSpan loadingTime);

 private:
  IAnalytics& analytics;
};

}  // namespace KvKit
