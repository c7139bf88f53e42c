#pragma once

#include <vector>

#include "game/pawnshop/shop/PawnShopRecords.h"

// What a customer's offer is worth, and where the wheel shows it. All prices are for the whole stack.

namespace Gavelon {

// What its pieces cost in their condition.
int ListPriceOf(const SellTimerStatus& stack);

// How many percent the offer is above the list price, rounded towards zero. 0 without a price.
int ProfitPercent(int listPrice, int offer);

// The offer on each sector of the wheel. They are computed in single precision and rounded up, as on the server.
std::vector<int> SectorValues(int listPrice, const std::vector<float>& multipliers);

// The sector whose value is nearest to the offer; the first one of several. -1 without sectors.
int NearestSector(const std::vector<int>& values, int offer);

// How far the wheel is turned, in degrees, when this sector is under the pointer.
constexpr float AngleOfSector(int sector) { return static_cast<float>(sector) * 90 + 45; }

}  // namespace Gavelon
