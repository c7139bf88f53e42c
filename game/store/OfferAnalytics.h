#pragma once

#include "game/store/StoreItemConfig.h"

namespace Gavelon {

// Reports that the store shows an offer until a date; the largest one stands for no end. All times are UTC.
void LogOfferView(const StoreItemConfig& offer, DateTime end, DateTime now);

}  // namespace Gavelon
