#include "game/auction/results/CollectedItem.h"

#include "engine/data/Enum.h"
#include "framework/core/signals/GameServices.h"
#include "game/core/constants/ContentConstants.h"
#include "game/core/items/ItemPriceCalculator.h"

namespace Gavelon {

std::optional<CollectedItem> Appraise(const Auction::ItemData& item) {
  const ItemConfig* config = GameServices::GetService<ItemRepository>().GetConfig(item.Id);
  const auto quality = EnumValue<ItemQualityState>(item.State);
  if (!config || !quality) return std::nullopt;
  const int price = GameServices::GetService<ItemPriceCalculator>().CalculateItemPrice(item.Id, *quality);
  return CollectedItem{*config, *quality, price};
}

bool IsJunk(const ItemConfig& item) { return item.Category == HardcodedContent::JunkCategory; }

}  // namespace Gavelon
