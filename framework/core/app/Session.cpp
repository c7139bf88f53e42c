#include "framework/core/app/Session.h"

#include <cmath>

namespace KvKit {

void Session::OnSessionStart() {
  appAnalytics.LogSessionStart(WebRequests::GetInternetStatus(), true, {});
  userPropertyManager.IncrementUserProperty("cumulative_sessions", 1);
  lastMarkedSessionTime.reset();
  SessionStart();
}

void Session::CheckAbsence() {
  if (!lastMarkedSessionTime) return;
  const double seconds = std::ceil((timeService.UtcNow() - *lastMarkedSessionTime).TotalSeconds());
  if (seconds > sessionIntervalInSeconds) OnSessionStart();
}

}  // namespace KvKit
