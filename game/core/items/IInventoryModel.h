#pragma once

#include <string>
#include <vector>

#include "engine/core/Event.h"
#include "engine/core/Task.h"
#include "game/Gavelon.h"
#include "game/core/api/RequestFailure.h"
#include "game/core/items/ItemQualityState.h"

namespace Gavelon {

// The player's stock of one item in one condition.
struct ItemData {
  std::string Id;
  int Amount = 0;      // in all
  int HaulAmount = 0;  // still on the truck
  ItemQualityState State = ItemQualityState::WORN;
};

// The items that a player owns: those on the server, or those of the tutorial.
class IInventoryModel {
 public:
  virtual ~IInventoryModel() = default;

  // Empty when the request fails.
  virtual Task<std::vector<ItemData>> GetInventoryItems() = 0;

  Event<const RequestFailureException&> OnRequestFailure;
};

// The items on the server have changed, and no response lists them.
struct InvalidateInventoryItems {};

}  // namespace Gavelon
