/*
 * Works out what is left to sell by subtracting stacks from the owned items. GetSellableItems()
 * collects both inputs from the open shop and leaves the arithmetic to SellableItems(), which
 * needs no services.
 */
#include "game/pawnshop/shop/SellableItems.h"

#include <utility>

#include "framework/core/signals/GameServices.h"
#include "game/pawnshop/shop/IPawnShopController.h"

namespace Gavelon {

std::vector<ItemData> SellableItems(std::vector<ItemData> owned, const std::vector<ItemSellingStatus>& beingPlaced) {
  for (ItemData& item : owned) {
    // Of 10 items with 3 on the truck and 4 being placed, 7 and then 3 remain. Stacks count
    // against an item of the same id and the same state.
    item.Amount -= std::exchange(item.HaulAmount, 0);
    for (const ItemSellingStatus& stack : beingPlaced)
      if (stack.Id == item.Id && stack.State == item.State) item.Amount -= stack.Quantity;
  }
  std::erase_if(owned, [](const ItemData& item) { return item.Amount <= 0; });
  return owned;
}

Task<std::vector<ItemData>> GetSellableItems() {
  auto& shop = GameServices::GetService<IPawnShopController>();
  IPawnShopModel& model = shop.Model();  // which outlives the shop's screen
  std::vector<ItemData> owned = co_await shop.InventoryModel().GetInventoryItems();
  // Asked for after the wait, so that stacks placed in the meantime are subtracted too.
  co_return SellableItems(std::move(owned), model.GetItemsBeingPlaced());
}

}  // namespace Gavelon
