#include "game/core/items/ItemPriceCalculator.h"

#include "engine/data/Rounding.h"
#include "framework/core/signals/GameServices.h"
#include "game/core/config/GameConfig.h"
#include "game/core/config/RarityConfig.h"
#include "game/core/items/ItemConfig.h"

namespace Gavelon {

static double ModifierOf(ItemQualityState state) {
  const GameConfig& config = GameServices::GetService<GameConfigRepository>().GetConfig();
  switch (state) {
    case ItemQualityState::OLD:
      return config.OldPriceModifier;
    case ItemQualityState::NEW:
      return config.NewPriceModifier;
    case ItemQualityState::WORN:
      break;
  }
  return 1;
}

int ItemPriceCalculator::CalculateItemPrice(std::string_view itemId, ItemQualityState state) const {
  if (offlinePrices) return offlinePrices(itemId, state);
  const ItemConfig* item = GameServices::GetService<ItemRepository>().GetConfig(itemId);
  return item ? Truncate(item->Price * ModifierOf(state)) : 0;
}

int ItemPriceCalculator::CalculateItemTrophies(std::string_view itemId, int offerPrice) const {
  const ItemConfig* item = GameServices::GetService<ItemRepository>().GetConfig(itemId);
  const RarityConfig* rarity = item ? GameServices::GetService<RarityRepository>().GetConfig(item->Rarity) : nullptr;
  if (!rarity) return 0;
  const std::int64_t price = item->Price;
  const std::int64_t profitPercent = price == 0 ? 0 : (offerPrice - price) * 100 / price;
  return static_cast<int>(rarity->sellTrophies + rarity->sellTrophiesProfitByPct * profitPercent);
}

}  // namespace Gavelon
