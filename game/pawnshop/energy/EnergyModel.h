#pragma once

#include <string>

#include "engine/core/Lock.h"
#include "engine/core/Owner.h"
#include "engine/core/Task.h"
#include "game/Gavelon.h"

namespace Gavelon {

class CurrencyModel;

// Sells packs of energy, one at a time, and shows the new balances in the top bar.
class EnergyModel : public Owner {
 public:
  explicit EnergyModel(CurrencyModel& balances) : currencyModel(balances) {}

  // Returns whether the pack was bought. While another purchase runs, it sends nothing and returns false.
  Task<bool> PurchaseEnergy(std::string energyId);

 private:
  CurrencyModel& currencyModel;
  Lock purchase;
};

}  // namespace Gavelon
