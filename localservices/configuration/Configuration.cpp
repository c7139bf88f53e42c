#include "engine/data/Text.h"
#include "localservices/Features.h"
#include "localservices/directsale/DirectSale.h"

namespace LocalServices {

static std::string GetConfigs(Player& player, const Call& call) {
  return Replace(call.Content.Document(), "{directSaleProduct}", DirectSaleProductOf(player, call.Content));
}

static std::string GetRemoteValues(const Call& call) {
  return Replace(call.Content.RemoteValues(), "@services", call.Origin());
}

std::vector<Route> ConfigurationRoutes() {
  return {{"GET", "/configs", GetConfigs}, {"GET", "/remote-values", GetRemoteValues}};
}

}  // namespace LocalServices
