#include "game/core/api/GameApiAnalytics.h"

#include "framework/core/analytics/KvAnalytics.h"

namespace Gavelon {

void GameApiAnalytics::Log(const GameApiEvents& events, const HttpResponse& response) {
  const std::string event = response.HasSucceeded() ? events.Success : events.Failed;
  if (event.empty()) return;
  IAnalytics::Parameters parameters;
  if (!response.HasSucceeded())
    parameters = {{"status_code", response.Status},
                  {"request_message", response.Body},
                  {"request_error", response.Error.empty() ? "null" : response.Error}};
  KvAnalytics::Instance().SendEvent(event, parameters);
}

}  // namespace Gavelon
