#pragma once

#include <vector>

#include "game/progression/gacha/GachaConfig.h"
#include "game/store/StoreItemConfig.h"

namespace Gavelon {

struct RewardOdds {
  RewardConfig Reward;
  float Percent = 0;  // of all that the offer's chests can give
};

// Every reward that the offer's chests can give, once for each amount. Chests and tables that the configuration doesn't
// have are left out.
std::vector<RewardOdds> OddsOf(const StoreItemConfig& offer, const GachaRepository& chests,
                               const GachaQualityRepository& tables);

// How many rewards come out of the offer's chests: one from each table.
int CountRewards(const StoreItemConfig& offer, const GachaRepository& chests);

}  // namespace Gavelon
