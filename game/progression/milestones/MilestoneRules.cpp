#include "game/progression/milestones/MilestoneRules.h"

#include <algorithm>

namespace Gavelon {

Milestones BuildMilestones(const MilestoneRepository& records, const CurrencyAmounts& balances) {
  Milestones milestones;
  for (const MilestoneConfig& config : records.GetAllConfigs()) {
    if (!milestones.empty()) milestones.back().TrophiesToNextRank = config.trophies;
    milestones.push_back({.Config = &config,
                          .Unlocked = balances.Rank >= config.rank,
                          .RequiredTrophies = config.trophies,
                          .CollectedTrophies = balances.Trophies - config.trophies});
  }
  return milestones;
}

std::optional<Milestone> CurrentMilestone(const Milestones& milestones) {
  const auto current = std::ranges::find(milestones.rbegin(), milestones.rend(), true, &Milestone::Unlocked);
  return current == milestones.rend() ? std::nullopt : std::optional(*current);
}

int CountNewRanks(const MilestoneRepository& records, int totalTrophies, int newTrophies, int currentRank) {
  if (newTrophies == 0) return 0;
  const auto& configs = records.GetAllConfigs();
  const int highest = std::min(currentRank, static_cast<int>(configs.size()) - 1);  // the server may know more ranks
  for (int rank = highest; rank >= 0; --rank)
    if (configs[rank].trophies <= totalTrophies - newTrophies) return highest - rank;
  return 0;
}

std::optional<int> RankThatUnlocks(const MilestoneRepository& records, std::string_view id) {
  for (const MilestoneConfig& config : records.GetAllConfigs())
    if (std::ranges::find(config.unlocks, id) != config.unlocks.end()) return config.rank;
  return std::nullopt;
}

}  // namespace Gavelon
