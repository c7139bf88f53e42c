#include "engine/data/Text.h"
#include "localservices/Features.h"

namespace LocalServices {

static std::string GetConfigs(Player&, const Call& call) { return call.Content.Document(); }
static std::string GetRemoteValues(const Call& call) {
  return Replace(call.Content.RemoteValues(), "@services", call.Origin());
}

std::vector<Route> ConfigurationRoutes() {
  return {{"GET", "/configs", GetConfigs}, {"GET", "/remote-values", GetRemoteValues}};
}

}  // namespace LocalServices
