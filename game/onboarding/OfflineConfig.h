#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "game/Gavelon.h"
#include "game/core/items/ItemQualityState.h"

namespace Gavelon {

struct OfflineItemConfig {
  std::string Id;
  ItemQualityState State = ItemQualityState::WORN;
  int Price = 0;
};

// What things are worth in the tutorial. ItemPriceCalculator takes its prices from here while a script runs.
class OfflineConfig {
 public:
  explicit OfflineConfig(std::vector<OfflineItemConfig> rows) : ItemConfigs(std::move(rows)) {}

  // 0 for no id, and with an error for an item that has no row in that condition.
  int GetItemPrice(std::string_view id, ItemQualityState state) const;

 private:
  std::vector<OfflineItemConfig> ItemConfigs;  // the first row of an item and its condition holds
};

const OfflineConfig& TutorialPrices();

}  // namespace Gavelon
