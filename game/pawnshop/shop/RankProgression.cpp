/*
 * Passes what a sale has earned to the milestone model: trophies as an amount to add, a rank as
 * the `rank` given, and nothing for a zero.
 */
#include "game/pawnshop/shop/RankProgression.h"

#include "framework/core/signals/GameServices.h"
#include "game/progression/milestones/MilestoneProgressionModel.h"

namespace Gavelon {

void ProcessRankProgression(const RankProgression& earned, int rank) {
  auto& milestones = GameServices::GetService<MilestoneProgressionModel>();
  if (earned.trophiesEarned > 0) milestones.AddTrophiesEarned(earned.trophiesEarned);
  if (earned.ranksEarned > 0) milestones.SetNewRank(rank);
}

}  // namespace Gavelon
