#include "game/pawnshop/stock/Stacks.h"

#include <algorithm>
#include <functional>

#include "engine/data/Enum.h"
#include "engine/data/Rounding.h"
#include "framework/core/signals/GameServices.h"
#include "game/core/config/RarityConfig.h"
#include "game/core/items/ItemConfig.h"
#include "game/core/items/ItemPriceCalculator.h"

namespace Gavelon {

int StackSizeOf(std::string_view itemId) {
  const ItemConfig* item = GameServices::GetService<ItemRepository>().GetConfig(itemId);
  const RarityConfig* rarity = item ? GameServices::GetService<RarityRepository>().GetConfig(item->Rarity) : nullptr;
  return std::max(1, rarity ? rarity->pawnStackAmount : 1);
}

std::vector<ItemData> CutIntoStacks(const ItemData& item, int pieces) {
  std::vector<ItemData> stacks;
  if (!GameServices::GetService<ItemRepository>().GetConfig(item.Id)) return stacks;
  const int size = StackSizeOf(item.Id);
  for (; pieces > 0; pieces -= size)
    stacks.push_back({.Id = item.Id, .Amount = std::min(pieces, size), .State = item.State});
  return stacks;
}

int ValueOf(const ItemData& stack) {
  const int price = GameServices::GetService<ItemPriceCalculator>().CalculateItemPrice(stack.Id, stack.State);
  return Truncate(static_cast<double>(price) * stack.Amount);
}

void SortByValue(std::vector<ItemData>& stacks) { std::ranges::stable_sort(stacks, std::greater(), ValueOf); }

ItemMove MoveOf(const ItemData& stack) {
  return {.itemId = stack.Id, .quantity = stack.Amount, .state = std::string(EnumName(stack.State))};
}

}  // namespace Gavelon
