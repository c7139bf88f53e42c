#pragma once

#include <vector>

#include "game/Gavelon.h"
#include "game/core/api/ApiRecords.h"

namespace Gavelon {

// The balance to show is now this one: counters run up or down to it.
struct OnUpdateSoftCurrency {
  int currency = 0;
};
struct OnUpdateHardCurrency {
  int currency = 0;
};
struct OnUpdateEnergyCurrency {
  int currency = 0;
};

// The tutorial's balances have taken the place of the player's own, or the other way round.
struct OnCurrencyModelDaoSignal {};

// What the tutorial gives and takes.
struct OnCurrencyOfflineSetValuesSignal {
  std::vector<IdQuantityPair> currencyValues;
};
struct OnCurrencyOfflineChangeValueSignal {
  IdQuantityPair difference;  // added
};

}  // namespace Gavelon
