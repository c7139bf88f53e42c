#pragma once

#include <functional>
#include <string_view>

#include "game/Gavelon.h"
#include "game/core/items/ItemQualityState.h"

namespace Gavelon {

// What an item is worth to the player, and how many trophies its sale earns.
class ItemPriceCalculator {
 public:
  // The value of one unit in soft currency; 0 for an unknown item.
  int CalculateItemPrice(std::string_view itemId, ItemQualityState state) const;

  // May be negative when the offer is below the item's price.
  int CalculateItemTrophies(std::string_view itemId, int offerPrice) const;

  // The tutorial has prices of its own.
  using OfflinePrices = std::function<int(std::string_view itemId, ItemQualityState)>;
  void SwitchToOfflineDao(OfflinePrices prices) { offlinePrices = std::move(prices); }
  void SwitchToOnlineDao() { offlinePrices = nullptr; }

 private:
  OfflinePrices offlinePrices;
};

}  // namespace Gavelon
