#pragma once

#include "game/pawnshop/shop/PawnShopRecords.h"

namespace Gavelon {

// Announces the ranks that a sale has earned, and keeps its trophies pending until a screen has animated them. The
// balances must have arrived already.
void ProcessRankProgression(const RankProgression& earned, int rank);

}  // namespace Gavelon
