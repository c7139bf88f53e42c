#pragma once

#include <string>

#include "engine/core/Lock.h"
#include "engine/core/Owner.h"
#include "engine/core/Task.h"
#include "game/Gavelon.h"

namespace Gavelon {

class CurrencyModel;
class GameApiClient;

// Sells packs of energy, one at a time, and shows the new balances in the top bar.
class EnergyModel : public Owner {
 public:
  EnergyModel(GameApiClient& client, CurrencyModel& balances) : api(client), currencyModel(balances) {}

  // Returns whether the pack was bought. While another purchase runs, it sends nothing and returns false.
  Task<bool> PurchaseEnergy(std::string energyId);

 private:
  GameApiClient& api;
  CurrencyModel& currencyModel;
  Lock purchase;
};

}  // namespace Gavelon
