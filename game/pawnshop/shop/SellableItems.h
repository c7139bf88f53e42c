#pragma once

#include <vector>

#include "engine/core/Task.h"
#include "game/core/items/IInventoryModel.h"
#include "game/pawnshop/shop/PawnShopRecords.h"

namespace Gavelon {

// What the player could sell now: neither what is still on the truck, nor what is on its way to a shelf. `HaulAmount`
// is zero in the result.
std::vector<ItemData> SellableItems(std::vector<ItemData> owned, const std::vector<ItemSellingStatus>& beingPlaced);

// The same for the open pawn shop, for each of its screens.
Task<std::vector<ItemData>> GetSellableItems();

}  // namespace Gavelon
