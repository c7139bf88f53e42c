#pragma once

#include "game/Gavelon.h"

// With these, OfflinePawnShopModel tells the steps of the tutorial what the player has done.

namespace Gavelon {

// On the SignalBoard: something has been put on sale.
struct OnPawnShopSellItemSignal {
  bool AllRepositoryItems = false;  // nothing is left in stock
};
// On the SignalBoard: something that was sold has been paid for.
struct OnPawnShopClaimItemSignal {
  bool ClaimAll = false;  // everything that was sold
};

// The next customer comes sooner.
struct OnPawnShopHurrySignal {};

struct OnPawnShopBestOfferSignal {};
struct OnPawnShopTimerFinishSignal {};
struct OnPawnShopNextOfferSignal {};

}  // namespace Gavelon
