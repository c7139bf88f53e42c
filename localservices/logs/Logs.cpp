#include "engine/data/Format.h"
#include "localservices/Features.h"
#include "localservices/RequestLog.h"

namespace LocalServices {

// Any token is accepted, an empty one too: no account of a log service stands behind this.
static std::string PrintRecord(const Call& call) {
  constexpr std::size_t maxLength = 2000;
  const std::string line = Format("Remote log: {0} {1} {2}", call.Require<std::string>("host").substr(0, 8),
                                  call.Require<std::string>("status"), call.Require<std::string>("message"));
  if (call.Print) call.Print(Sanitized(line, maxLength));
  return JsonObject();
}

std::vector<Route> LogRoutes() {
  return {{"POST",
           "/v1/input/{token}",
           PrintRecord,
           {.Path = "/v1/input/abc", .Body = R"({"host":"run","status":"Info","message":"[Game][Shop] open"})"}}};
}

}  // namespace LocalServices
