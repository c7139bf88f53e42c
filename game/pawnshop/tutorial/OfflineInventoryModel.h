#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Owner.h"
#include "game/core/items/IInventoryModel.h"

namespace Gavelon {

struct OfflineInventoryItem {
  std::string itemId;
  int quantity = 0;
  ItemQualityState state = ItemQualityState::WORN;
};

// One record for each piece, in the order of the list.
std::vector<ItemData> PiecesOf(const std::vector<OfflineInventoryItem>& items);

// The stock of the tutorial's pawn shop. It lasts as long as the shop is open.
class OfflineInventoryModel final : public IInventoryModel, public Owner {
 public:
  explicit OfflineInventoryModel(const std::vector<OfflineInventoryItem>& inventoryItems)
      : itemsData(PiecesOf(inventoryItems)) {}
  ~OfflineInventoryModel() override { CancelAll(); }

  Task<std::vector<ItemData>> GetInventoryItems() override;  // takes a moment, as a request does

  void RemoveItem(std::string_view itemId, ItemQualityState state);  // one piece, if there is one
  int InventoryItemCount() const { return static_cast<int>(itemsData.size()); }

 private:
  std::vector<ItemData> itemsData;
};

}  // namespace Gavelon
