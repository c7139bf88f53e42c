#pragma once

#include <optional>

#include "engine/motion/Timeline.h"
#include "game/pawnshop/shop/IPawnShopController.h"
#include "game/pawnshop/shop/PawnShopSignals.h"
#include "game/pawnshop/tutorial/OfflineInventoryModel.h"
#include "game/pawnshop/tutorial/OfflinePawnShopModel.h"

namespace Gavelon {

// The pawn shop of the tutorial: a stock of its own, a customer who comes at once, and no ads. The lobby opens its
// scene in place of "PawnShopController", and its script then leads the player from the shelves to the first sale.
//
// The shop counts as explained when the script has reached its last step. Until then, it begins again at each visit.
class OfflinePawnShopController final : public Component, public IPawnShopController {
 public:
  Ref<Timeline> timeline;

  void Created() override;
  void Started() override { Begin(); }

  IInventoryModel& InventoryModel() override { return *stock; }
  IPawnShopModel& Model() override { return *model; }
  bool IsOnboarding() const override { return true; }

  bool CanShowQueueHurryAd() const override { return true; }
  Task<bool> ShowQueueHurryAd() override { co_return true; }
  Task<bool> CanShowTemporarySlotAd() override { co_return false; }
  Task<bool> ShowRentSlotsAd() override { co_return false; }

 private:
  Task<> TakeFirstSale();
  Task<> Begin();

  std::optional<OfflineInventoryModel> stock;
  std::optional<OfflinePawnShopModel> model;
  int unpaidCoins = 0, unpaidEnergy = 0;  // taken from the top bar until the customer pays
};

void BuildOfflinePawnShop(Object& root);

}  // namespace Gavelon
