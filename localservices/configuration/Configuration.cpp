#include "engine/data/Text.h"
#include "localservices/Features.h"

namespace LocalServices {

// The dearest product of the direct sale that the player's level allows.
static std::string DirectSaleProductOf(const Player& player, const Content& content) {
  std::string product;
  for (const JsonNode offer : content["storeItems"].Items())
    if (offer["type"].Text() == "directSale" && player.currencies.rank >= offer["activate"]["value"].Int())
      product = offer["id"].Text();
  return product;
}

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
