#pragma once

#include <vector>

#include "game/Gavelon.h"
#include "game/core/api/ApiRecords.h"

namespace Gavelon {

// The new balance to display: counters animate to it.
struct OnUpdateSoftCurrency {
  int currency = 0;
};
struct OnUpdateHardCurrency {
  int currency = 0;
};
struct OnUpdateEnergyCurrency {
  int currency = 0;
};
// Trophies have arrived that don't fly to their bar, as from a chest. The trophy bars read the balances again.
struct OnUpdateProgression {};

// CurrencyModel has switched between the tutorial's balances and the player's own.
struct OnCurrencyModelDaoSignal {};

// Set and change the tutorial's balances.
struct OnCurrencyOfflineSetValuesSignal {
  std::vector<IdQuantityPair> currencyValues;
};
struct OnCurrencyOfflineChangeValueSignal {
  IdQuantityPair difference;  // added
};

}  // namespace Gavelon
