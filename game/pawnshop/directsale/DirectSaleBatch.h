#pragma once

#include <vector>

#include "game/core/config/GameConfig.h"
#include "game/core/items/ItemConfig.h"
#include "game/pawnshop/stock/Stacks.h"

namespace Gavelon {

// The player's most valuable pieces, which the direct sale sells above their list price.
struct DirectSaleBatch {
  std::vector<ItemMove> Items;  // the most valuable first
  int Value = 0;                // at list prices, whatever the condition
  int Profit = 0;               // what the player gets
};

// Takes whole stocks by their value, up to the configured number of pieces.
DirectSaleBatch ChooseDirectSaleBatch(std::vector<ItemData> stock, const ItemRepository& items,
                                      const GameConfig& config);

// What the player gets above the value, in percent.
int DirectSaleBonus(const GameConfig& config);

}  // namespace Gavelon
