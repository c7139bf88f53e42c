#pragma once

#include <string>

#include "game/Gavelon.h"

namespace Gavelon {

// The record of "PopupBuyMorePowers": the power that it sells.
struct PowerPurchasePopupOpenSignal {
  std::string powerId;
};

struct PowerPurchasePopupCloseSignal {
  bool confirmed = false;  // a pack was bought, and the balances have it
  std::string powerId;
};

// On the SignalBoard: "PopupPowersInfo" has closed.
struct PowerDetailsPopupCloseSignal {};

}  // namespace Gavelon
