#include "engine/data/Record.h"
#include "localservices/Features.h"

namespace LocalServices {

// Nothing here sends notifications, so the device's token is only checked.
static std::string RegisterToken(const Call& call) {
  call.RequireUser(GameProject);
  call.Require<std::string>("firebase_token");
  return JsonObject();
}

std::vector<Route> PushRoutes() {
  return {{"POST", "/push/v2/user/me/register-token", RegisterToken, {.Body = R"({"firebase_token":"abc"})"}}};
}

}  // namespace LocalServices
