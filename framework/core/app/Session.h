#pragma once

#include <optional>

#include "framework/core/analytics/IAnalytics.h"
#include "framework/core/app/IAppAnalytics.h"
#include "framework/core/app/IKvAppComponent.h"
#include "framework/core/app/ISession.h"
#include "framework/core/app/ITimeService.h"

namespace KvKit {

class Session final : public ISession, public IKvAppComponent {
 public:
  // An absence of more seconds than the interval begins a new session.
  Session(int intervalInSeconds, const ITimeService& time, IAnalytics& userProperties, IAppAnalytics& reportsTo)
      : sessionIntervalInSeconds(intervalInSeconds),
        timeService(time),
        userPropertyManager(userProperties),
        appAnalytics(reportsTo) {}

  void Initialize() override { OnSessionStart(); }
  void NotifyAppPause() override { MarkTime(); }
  void NotifyLostFocus() override { MarkTime(); }
  void NotifyAppResume() override { CheckAbsence(); }
  void NotifyGotFocus() override { CheckAbsence(); }

 private:
  void OnSessionStart();
  void MarkTime() { lastMarkedSessionTime = timeService.UtcNow(); }
  void CheckAbsence();

  std::optional<DateTime> lastMarkedSessionTime;
  int sessionIntervalInSeconds;
  const ITimeService& timeService;
  IAnalytics& userPropertyManager;
  IAppAnalytics& appAnalytics;
};

}  // namespace KvKit
