#pragma once

#include <boost/describe/class.hpp>
#include <string>

#include "game/Gavelon.h"
#include "game/core/items/ItemQualityState.h"

namespace Gavelon {

// The player's stock of one item in one condition, as the game services send and receive it.
struct InventoryItemData {
  std::string itemId;
  int quantity = 0;
  int haulQuantity = 0;
  ItemQualityState state = ItemQualityState::WORN;
  std::string slotType;
};
BOOST_DESCRIBE_STRUCT(InventoryItemData, (), (itemId, quantity, haulQuantity, state, slotType))

}  // namespace Gavelon
