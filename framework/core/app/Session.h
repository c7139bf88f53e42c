#pragma once

#include <optional>

#include "engine/data/DateTime.h"
#include "framework/core/analytics/IAnalytics.h"
#include "framework/core/app/IKvAppComponent.h"
#include "framework/core/app/ISession.h"

namespace KvKit {

class Session final : public ISession, public IKvAppComponent {
 public:
  // An absence of more seconds than the interval begins a new session.
  Session(int intervalInSeconds, IAnalytics& reportsTo)
      : sessionIntervalInSeconds(intervalInSeconds), analytics(reportsTo) {}

  void Initialize() override { OnSessionStart(); }
  void NotifyAppPause() override { MarkTime(); }
  void NotifyLostFocus() override { MarkTime(); }
  void NotifyAppResume() override { CheckAbsence(); }
  void NotifyGotFocus() override { CheckAbsence(); }

 private:
  void OnSessionStart();
  void MarkTime();
  void CheckAbsence();

  std::optional<DateTime> lastMarkedSessionTime;
  int sessionIntervalInSeconds;
  IAnalytics& analytics;
};

}  // namespace KvKit
