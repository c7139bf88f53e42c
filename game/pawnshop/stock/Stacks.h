#pragma once

#include <boost/describe/class.hpp>
#include <string>
#include <string_view>
#include <vector>

#include "game/core/items/IInventoryModel.h"

// Items are put on shelves and on the truck in stacks. How many pieces fit into one depends on their rarity.

namespace Gavelon {

// At least 1, also for an unknown item.
int StackSizeOf(std::string_view itemId);

// Cuts this many pieces of the item into stacks: full ones first, then the rest. None for an item that the
// configuration doesn't know.
std::vector<ItemData> CutIntoStacks(const ItemData& item, int pieces);

// The list price of all its pieces in their condition.
int ValueOf(const ItemData& stack);

// The most valuable stacks first.
void SortByValue(std::vector<ItemData>& stacks);

// A stack in a request.
struct ItemMove {
  std::string itemId;
  int quantity = 0;
  std::string state;  // the name of an ItemQualityState
};
BOOST_DESCRIBE_STRUCT(ItemMove, (), (itemId, quantity, state))

ItemMove MoveOf(const ItemData& stack);

}  // namespace Gavelon
