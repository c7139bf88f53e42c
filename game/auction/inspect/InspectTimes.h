#pragma once

#include <map>
#include <string>
#include <string_view>

#include "game/core/config/RarityConfig.h"
#include "game/core/items/ItemConfig.h"

namespace Gavelon {

// The time of one item, of a category or of a rarity, as the remote configuration gives it.
struct ItemInspectTime {
  std::string Id;
  float AuctionInspectTimeSeconds = 0;
};

// How long it takes to inspect an item for the first time in a lot.
class InspectTimes {
 public:
  // `remoteConfig` is a JSON array of ItemInspectTime. If it is anything else, it is logged and ignored as a whole.
  InspectTimes(const RarityRepository& rarities, std::string_view remoteConfig);

  // In seconds: the time of the item's id, else of its category, else of its rarity, else 0.
  float GetItemInspectTime(const ItemConfig& item) const;

 private:
  std::map<std::string, float, std::less<>> inspectTimeConfigs;
};

}  // namespace Gavelon
