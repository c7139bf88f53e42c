#pragma once

#include <string>
#include <string_view>
#include <utility>

#include "engine/core/Owner.h"
#include "engine/core/Task.h"
#include "game/characters/powers/PowerConfig.h"

namespace Gavelon {

class CurrencyModel;

enum class PowerPurchaseError { NoError, NotEnoughCurrency, Unknown };

// The player's uses of powers, and the purchase of more. An unknown power is logged, and its numbers are 0.
class PowerModel : public Owner {
 public:
  PowerModel(CurrencyModel& balances, const PowerRepository& records) : currencyModel(balances), powers(records) {}

  // A pack's price in gems, and the uses in it.
  int GetPowerPrice(std::string_view powerId) const;
  int GetPowerPurchaseAmount(std::string_view powerId) const;

  // Throws as CurrencyModel::Require() does.
  Task<int> GetUserPowerAmount(std::string powerId);

  // Buys one pack. The balances are up to date when the task ends.
  Task<PowerPurchaseError> PurchasePower(std::string powerId);

  // The power that the player takes into the next match.
  void SetSelectedPower(std::string powerId) { selectedPowerId = std::move(powerId); }
  const std::string& GetSelectedPower() const { return selectedPowerId; }

 private:
  CurrencyModel& currencyModel;
  const PowerRepository& powers;
  std::string selectedPowerId;
};

}  // namespace Gavelon
