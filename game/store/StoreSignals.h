#pragma once

#include "game/core/currencies/PurchaseSignals.h"
#include "game/store/StoreItemConfig.h"

namespace Gavelon {

// The record of the popup that shows an offer's rewards.
struct StoreItemDetailSignal {
  Gavelon::StoreItemConfig StoreItemConfig;
};

// An offer has been seen, and has lost its new mark.
struct OnProductOfferViewSignal {};

}  // namespace Gavelon
