#include "game/pawnshop/haul/HaulRules.h"

#include <algorithm>
#include <cmath>

#include "engine/data/Rounding.h"
#include "game/pawnshop/stock/Stacks.h"

namespace Gavelon {

int SlotPurchases(const HaulConfig& config, int availableSlots) {
  return config.UpgradeSlots == 0 ? 0 : (availableSlots - config.SlotsAmount) / config.UpgradeSlots;
}

int UpgradeSlotsPrice(const HaulConfig& config, int availableSlots) {
  const double doubled = std::exp2(SlotPurchases(config, availableSlots)) * config.UpgradePrice;
  return Truncate(std::min<double>(doubled, config.UpgradePriceMax));
}

int CalculatePrice(std::span<const ItemData> stacks) {
  double total = 0;
  for (const ItemData& stack : stacks) total += ValueOf(stack);
  return Truncate(total);
}

}  // namespace Gavelon
