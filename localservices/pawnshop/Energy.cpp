/*
 * Sells packs of energy: looks a pack up by its id, takes its price in the currency that it names,
 * adds the energy and answers with the new balances.
 */
#include "localservices/Balances.h"
#include "localservices/Features.h"

namespace LocalServices {

// A pack may fill the energy beyond what sales can earn.
static std::string PurchaseEnergy(Player& player, const Call& call) {
  const JsonNode pack = Find(call.Content["energySystem"], call.Require<std::string>("id"));
  if (!pack) throw Refusal(40400, "There is no such pack");
  // Payment comes first, so a refusal here leaves the energy as it was.
  Pay(player, pack["priceType"].Text(), pack["price"].RequireInt());
  Credit(player, "energy", pack["amount"].RequireInt(), call);
  return JsonObject("currencies", player.currencies);
}

std::vector<Route> EnergyRoutes() {
  return {{"POST", "/energySystem/purchase-energy", PurchaseEnergy, {.Body = R"({"id":"energy01"})"}}};
}

}  // namespace LocalServices
