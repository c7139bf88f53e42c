#pragma once

#include <optional>
#include <vector>

#include "engine/core/Task.h"
#include "game/core/items/IInventoryModel.h"

namespace Gavelon {

struct HaulSale {
  int Amount = 0;         // the coins that the player got
  double Multiplier = 0;  // of the value of what was sold
};

// Where the haul's screen gets its stacks, and sells them. HaulController is the player's truck. In the tutorial it is
// HaulOnboardingController.
class IHaulSource {
 public:
  virtual ~IHaulSource() = default;

  // Empty when the truck is empty, or can't be read.
  virtual Task<std::vector<ItemData>> FetchInventory() = 0;
  virtual double SellModifier(bool isAd) const = 0;
  // Sells the second list, and ends the haul. Empty when it failed: then everything is still on the truck.
  virtual Task<std::optional<HaulSale>> MoveItemsAndSellExcess(std::vector<ItemData> kept, std::vector<ItemData> sold,
                                                               bool isAd) = 0;
};

}  // namespace Gavelon
