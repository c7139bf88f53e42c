#include "game/pawnshop/tutorial/OfflineInventoryModel.h"

#include <algorithm>

#include "engine/core/Waits.h"

namespace Gavelon {

std::vector<ItemData> PiecesOf(const std::vector<OfflineInventoryItem>& items) {
  std::vector<ItemData> pieces;
  for (const OfflineInventoryItem& item : items)
    pieces.insert(pieces.end(), static_cast<std::size_t>(item.quantity),
                  ItemData{.Id = item.itemId, .Amount = 1, .State = item.state});
  return pieces;
}

Task<std::vector<ItemData>> OfflineInventoryModel::GetInventoryItems() {
  co_await Seconds(0.5);
  co_return itemsData;
}

void OfflineInventoryModel::RemoveItem(std::string_view itemId, ItemQualityState state) {
  const auto isMeant = [&](const ItemData& piece) { return piece.Id == itemId && piece.State == state; };
  const auto piece = std::ranges::find_if(itemsData, isMeant);
  if (piece != itemsData.end()) itemsData.erase(piece);
}

}  // namespace Gavelon
