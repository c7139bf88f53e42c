#pragma once

#include "engine/core/Task.h"
#include "game/core/items/IInventoryModel.h"
#include "game/pawnshop/shop/IPawnShopModel.h"

namespace Gavelon {

// The one way from the pawn shop's screens to stock, sales and ads. It is a service while a controller scene is open:
// "PawnShopController", or the tutorial's "PawnShopControllerOffline". Open that scene before any other of the shop.
//
// Showing an ad returns whether the player has earned what it was for: false when there was none to show.
class IPawnShopController {
 public:
  virtual ~IPawnShopController() = default;

  virtual IInventoryModel& InventoryModel() = 0;
  virtual IPawnShopModel& Model() = 0;
  virtual bool IsOnboarding() const = 0;

  virtual bool CanShowQueueHurryAd() const = 0;
  virtual Task<bool> ShowQueueHurryAd() = 0;  // pass it to the model's HurryQueueTimer
  virtual Task<bool> CanShowTemporarySlotAd() = 0;
  virtual Task<bool> ShowRentSlotsAd() = 0;  // rents the shelves too
};

}  // namespace Gavelon
