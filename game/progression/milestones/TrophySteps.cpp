#include "game/progression/milestones/TrophySteps.h"

#include <algorithm>

#include "game/progression/milestones/MilestoneRules.h"

namespace Gavelon {

float LevelRange::FillAt(float trophies) const {
  if (IsLast || End <= Start) return 1;
  return std::clamp((trophies - static_cast<float>(Start)) / static_cast<float>(End - Start), 0.0f, 1.0f);
}

LevelRange LevelRangeOf(const MilestoneRepository& records, int rank) {
  const auto& configs = records.GetAllConfigs();
  if (configs.empty()) return {.IsLast = true};
  const int last = static_cast<int>(configs.size()) - 1;
  rank = std::clamp(rank, 0, last);
  return {rank, configs[rank].trophies, rank == last ? 0 : configs[rank + 1].trophies, rank == last};
}

TrophyStep StandingBefore(const MilestoneRepository& records, const TrophyGain& gain) {
  const int newRanks = CountNewRanks(records, gain.Trophies, gain.NewTrophies, gain.Rank);
  const int trophies = std::max(0, gain.Trophies - gain.NewTrophies);
  return {LevelRangeOf(records, LevelRangeOf(records, gain.Rank).Rank - newRanks), trophies, trophies};
}

std::vector<TrophyStep> PlanTrophySteps(const MilestoneRepository& records, const TrophyGain& gain) {
  if (gain.NewTrophies <= 0) return {};
  std::vector<TrophyStep> steps;
  TrophyStep step = StandingBefore(records, gain);
  while (!step.Level.IsLast && step.Level.Rank < gain.Rank) {
    const MilestoneConfig& next = records.GetAllConfigs()[step.Level.Rank + 1];
    steps.push_back({step.Level, step.From, next.trophies, &next});
    step = {LevelRangeOf(records, step.Level.Rank + 1), next.trophies};
  }
  if (step.From < gain.Trophies) steps.push_back({step.Level, step.From, gain.Trophies});
  return steps;
}

}  // namespace Gavelon
