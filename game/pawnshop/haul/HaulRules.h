#pragma once

#include <span>

#include "game/core/items/IInventoryModel.h"
#include "game/pawnshop/haul/HaulConfig.h"

namespace Gavelon {

// How often the player has bought slots for this truckload.
int SlotPurchases(const HaulConfig& config, int availableSlots);
// In gems. It doubles with each purchase, up to a maximum.
int UpgradeSlotsPrice(const HaulConfig& config, int availableSlots);

// What stacks are worth, in their condition.
int CalculatePrice(std::span<const ItemData> stacks);

}  // namespace Gavelon
