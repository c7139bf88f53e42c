#pragma once

#include "framework/core/analytics/IAnalytics.h"
#include "framework/core/app/IAppAnalytics.h"

namespace KvKit {

class AppAnalytics final : public IAppAnalytics {
 public:
  explicit AppAnalytics(IAnalytics& reportsTo) : analytics(reportsTo) {}

  void LogInstall(InternetStatus deviceStatus, bool resumedApp, TimeSpan loadingTime) override;
  void LogRating(RatingValue ratingOption) override;
  void LogSessionStart(InternetStatus deviceStatus, bool resumedApp, TimeSpan loadingTime) override;

 private:
  IAnalytics& analytics;
};

}  // namespace KvKit
