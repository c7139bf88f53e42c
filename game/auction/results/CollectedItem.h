#pragma once

#include <optional>

#include "game/auction/room/IAuctionRoom.h"
#include "game/core/items/ItemConfig.h"
#include "game/core/items/ItemQualityState.h"

namespace Gavelon {

// An item of a won lot, with what it is worth in its condition.
struct CollectedItem {
  const ItemConfig& Config;
  ItemQualityState Quality;
  int Price;
};

// Empty for an item that the configuration lacks, for an unknown condition, and for the contents of an empty box.
std::optional<CollectedItem> Appraise(const Auction::ItemData& item);

bool IsJunk(const ItemConfig& item);

}  // namespace Gavelon
