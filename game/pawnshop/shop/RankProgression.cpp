#include "game/pawnshop/shop/RankProgression.h"

#include "framework/core/signals/GameServices.h"
#include "game/progression/milestones/MilestoneProgressionModel.h"

namespace Gavelon {

void ProcessRankProgression(const RankProgression& earned, int rank) {
  if (earned.ranksEarned > 0) GameServices::GetService<MilestoneProgressionModel>().SetNewRank(rank);
}

}  // namespace Gavelon
