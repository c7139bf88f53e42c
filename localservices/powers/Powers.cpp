/*
 * Sells packs of power uses: the route finds the requested power in the call's content,
 * BuyPowerPack charges and credits the player, and the answer carries the resulting currencies.
 */
#include "localservices/powers/Powers.h"

#include "localservices/Balances.h"
#include "localservices/Features.h"

namespace LocalServices {

void BuyPowerPack(Player& player, JsonNode power, const Transaction& transaction) {
  // Payment comes first, so an exception from Pay leaves nothing credited.
  Pay(player, "hardCurrency", power["price"].RequireInt());
  Credit(player, power["currency"].Text(), power["amount"].RequireInt(), transaction);
}

static std::string PurchasePower(Player& player, const Call& call) {
  const JsonNode power = Find(call.Content["powers"], call.Require<std::string>("id"));
  if (!power) throw Refusal(40400, "There is no such power");
  BuyPowerPack(player, power, call);
  return JsonObject("currencies", player.currencies);
}

std::vector<Route> PowerRoutes() {
  return {{"POST", "/powers/purchase-power", PurchasePower, {.Body = R"({"id":"calculator"})"}}};
}

}  // namespace LocalServices
