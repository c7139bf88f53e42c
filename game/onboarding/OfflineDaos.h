#pragma once

#include "game/Gavelon.h"

namespace Gavelon {

// The tutorial's scripts have balances and prices of their own, which never reach the server. These functions switch
// CurrencyModel and ItemPriceCalculator to them, and back to the player's.
void SwitchToOfflineDaos();
void SwitchToOnlineDaos();

}  // namespace Gavelon
