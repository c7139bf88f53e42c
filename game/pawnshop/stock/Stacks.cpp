#include "game/pawnshop/stock/Stacks.h"

#include <algorithm>
#include <cstdint>
#include <functional>

#include "engine/data/Enum.h"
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

void SortByValue(std::vector<ItemData>& stacks) {
  const auto& prices = GameServices::GetService<ItemPriceCalculator>();
  const auto valueOf = [&](const ItemData& stack) {
    return std::int64_t{prices.CalculateItemPrice(stack.Id, stack.State)} * stack.Amount;
  };
  std::ranges::stable_sort(stacks, std::greater(), valueOf);
}

ItemMove MoveOf(const ItemData& stack) {
  return {.itemId = stack.Id, .quantity = stack.Amount, .state = std::string(EnumName(stack.State))};
}

}  // namespace Gavelon
