#include "game/pawnshop/directsale/DirectSaleBatch.h"

#include <algorithm>
#include <cstdint>
#include <functional>

#include "engine/data/Rounding.h"

namespace Gavelon {

DirectSaleBatch ChooseDirectSaleBatch(std::vector<ItemData> stock, const ItemRepository& items,
                                      const GameConfig& config) {
  std::erase_if(stock, [&](const ItemData& item) { return !items.GetConfig(item.Id); });
  const auto priceOf = [&](const ItemData& item) { return std::int64_t{items.GetConfig(item.Id)->Price}; };
  std::ranges::stable_sort(stock, std::greater(), [&](const ItemData& item) { return priceOf(item) * item.Amount; });

  DirectSaleBatch batch;
  std::int64_t value = 0;
  int left = config.PawnDirectSaleMaxAmount;
  for (ItemData& item : stock) {
    if (left == 0) break;
    item.Amount = std::min(item.Amount, left);
    left -= item.Amount;
    value += priceOf(item) * item.Amount;
    batch.Items.push_back(MoveOf(item));
  }
  batch.Value = Truncate(static_cast<double>(value));
  batch.Profit = RoundHalfToEven(batch.Value * config.PawnDirectSaleModifier);
  return batch;
}

int DirectSaleBonus(const GameConfig& config) { return RoundHalfToEven((config.PawnDirectSaleModifier - 1) * 100); }

}  // namespace Gavelon
