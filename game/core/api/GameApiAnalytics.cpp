#include "game/core/api/GameApiAnalytics.h"

#include "framework/core/analytics/KvAnalytics.h"

namespace Gavelon {

void GameApiAnalytics::LogSuccess(const GameApiEvents& events) {
  if (*events.Success) KvAnalytics::Instance().SendEvent(events.Success);
}

void GameApiAnalytics::LogFailure(const GameApiEvents& events, const HttpResponse& response) {
  if (!*events.Failed) return;
  KvAnalytics::Instance().SendEvent(events.Failed,
                                    {{"status_code", response.Status},
                                     {"request_message", response.Body},
                                     {"request_error", response.Error.empty() ? "null" : response.Error}});
}

}  // namespace Gavelon
