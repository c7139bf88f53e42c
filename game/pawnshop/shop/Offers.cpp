/*
 * Turns a stack and the wheel's multipliers into the numbers of an offer: a price, a percentage
 * and a place on the wheel. The functions keep no state; what SectorValues returns is what
 * NearestSector searches.
 */
#include "game/pawnshop/shop/Offers.h"

#include <algorithm>
#include <cstdint>
#include <cstdlib>

#include "engine/data/Rounding.h"
#include "game/pawnshop/stock/Stacks.h"

namespace Gavelon {

int ListPriceOf(const SellTimerStatus& stack) {
  return ValueOf({.Id = stack.ItemId, .Amount = stack.Quantity, .State = stack.ItemState});
}

int ProfitPercent(int listPrice, int offer) {
  if (listPrice == 0) return 0;
  // The difference is taken in 64 bits, since multiplied by 100 it would overflow an int from
  // 21,474,837 on.
  return static_cast<int>((std::int64_t{offer} - listPrice) * 100 / listPrice);
}

std::vector<int> SectorValues(int listPrice, const std::vector<float>& multipliers) {
  std::vector<int> values;
  for (const float multiplier : multipliers) values.push_back(Ceil(multiplier * static_cast<float>(listPrice)));
  return values;
}

int NearestSector(const std::vector<int>& values, int offer) {
  const auto distance = [&](int value) { return std::abs(std::int64_t{value} - offer); };
  const auto nearest = std::ranges::min_element(values, {}, distance);
  return nearest == values.end() ? -1 : static_cast<int>(nearest - values.begin());
}

}  // namespace Gavelon
