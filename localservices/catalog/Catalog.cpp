#include "engine/data/Record.h"
#include "localservices/Features.h"

namespace LocalServices {

struct CollectedItem {
  std::string itemId;
  std::string state;
};
BOOST_DESCRIBE_STRUCT(CollectedItem, (), (itemId, state))

// Lists all that the player has ever received, sold or not.
static std::string GetCatalog(Player& player, const Call& call) {
  if (call.Parameters[0] != player.id) throw Refusal(40300, "This is another player's catalog");
  std::vector<CollectedItem> items;
  for (const auto& [id, state] : player.collected) items.emplace_back(id, state);
  return ToJson(items);
}

std::vector<Route> CatalogRoutes() { return {{"GET", "/catalog/{id}", GetCatalog, {"/catalog/somebody"}}}; }

}  // namespace LocalServices
