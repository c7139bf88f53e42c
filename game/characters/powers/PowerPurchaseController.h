#pragma once

#include <string>

#include "engine/core/Owner.h"
#include "engine/core/Task.h"
#include "game/characters/powers/PowerModel.h"

namespace Gavelon {

// Buys packs of a power, one at a time, and shows the gems that are left in the top bar.
class PowerPurchaseController : public Owner {
 public:
  PowerPurchaseController(PowerModel& powers, CurrencyModel& balances) : model(powers), currencyModel(balances) {}

  bool IsPurchaseInProgress() const { return purchase.IsRunning(); }

  // Returns whether the pack was bought. While another purchase runs, it sends nothing and returns false.
  Task<bool> PurchasePower(std::string powerId);

 private:
  PowerModel& model;
  CurrencyModel& currencyModel;
  Task<PowerPurchaseError> purchase;
};

}  // namespace Gavelon
