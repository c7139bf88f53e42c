#pragma once

#include <algorithm>

#include "game/characters/avatars/AvatarItemConfig.h"
#include "game/core/currencies/CurrencyAmounts.h"

namespace Gavelon {

// An avatar item, and whether the player may wear it or buy it.
struct AvatarItem {
  AvatarItem(const AvatarItemConfig& config, const CurrencyAmounts& balances)
      : Config(config),
        Unlocked(balances.Rank >= config.MinimumRank),
        Owned((config.Price == 0 && Unlocked) || std::ranges::count(balances.AvatarItems, config.Id) > 0) {}

  AvatarItemConfig Config;
  bool Unlocked;  // the player has reached its rank
  bool Owned;     // bought, won, or free and unlocked
};

// Only coins and gems can pay for an item.
inline bool CanAfford(const AvatarItemConfig& item, const CurrencyAmounts& balances) {
  if (item.PriceType == CurrencyAmounts::SoftCurrencyString) return balances.SoftCurrency >= item.Price;
  return item.PriceType == CurrencyAmounts::HardCurrencyString && balances.HardCurrency >= item.Price;
}

}  // namespace Gavelon
