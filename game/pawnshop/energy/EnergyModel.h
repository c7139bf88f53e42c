#pragma once

#include <string>

#include "engine/core/Owner.h"
#include "engine/core/Task.h"
#include "game/Gavelon.h"

namespace Gavelon {

class CurrencyModel;

// Sells packs of energy, and shows the new balances in the top bar.
class EnergyModel : public Owner {
 public:
  explicit EnergyModel(CurrencyModel& balances) : currencyModel(balances) {}

  // Returns whether the pack was bought. While a purchase has no answer, the same one again is paid only once.
  Task<bool> PurchaseEnergy(std::string energyId);

 private:
  CurrencyModel& currencyModel;
};

}  // namespace Gavelon
