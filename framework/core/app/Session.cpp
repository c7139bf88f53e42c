#include "framework/core/app/Session.h"

#include <cmath>

#include "engine/core/Clock.h"
#include "engine/core/Runtime.h"
#include "framework/core/app/AppAnalytics.h"

namespace KvKit {

void Session::OnSessionStart() {
  AppAnalytics(analytics).LogSessionStart(WebRequests::GetInternetStatus(), true, {});
  analytics.IncrementUserProperty("cumulative_sessions", 1);
  lastMarkedSessionTime.reset();
  SessionStart();
}

void Session::MarkTime() { lastMarkedSessionTime = System<Clock>().UtcNow(); }

void Session::CheckAbsence() {
  if (!lastMarkedSessionTime) return;
  const double seconds = std::ceil((System<Clock>().UtcNow() - *lastMarkedSessionTime).TotalSeconds());
  if (seconds > sessionIntervalInSeconds) OnSessionStart();
}

}  // namespace KvKit
