#pragma once

#include "engine/core/Component.h"
#include "game/pawnshop/shop/IPawnShopController.h"

namespace Gavelon {

// The pawn shop of everyday play: the player's own stock, sales on the server, and real ads.
class PawnShopController final : public Component, public IPawnShopController {
 public:
  void Created() override;

  IInventoryModel& InventoryModel() override;
  IPawnShopModel& Model() override;
  bool IsOnboarding() const override { return false; }

  bool CanShowQueueHurryAd() const override;
  Task<bool> ShowQueueHurryAd() override;
  Task<bool> CanShowTemporarySlotAd() override;
  Task<bool> ShowRentSlotsAd() override;

  Task<bool> ShowHurryAd();  // for a single item; no screen offers it
};

}  // namespace Gavelon
