#pragma once

#include <optional>
#include <string_view>
#include <vector>

#include "game/core/currencies/CurrencyAmounts.h"
#include "game/progression/milestones/MilestoneConfig.h"

namespace Gavelon {

// One rank, and where the player stands with it.
struct Milestone {
  const MilestoneConfig* Config = nullptr;
  bool Unlocked = false;
  int RequiredTrophies = 0;
  int TrophiesToNextRank = 0;  // the total that the next rank requires; 0 for the last rank
  int CollectedTrophies = 0;   // beyond RequiredTrophies; negative until the rank is reached
};

// A milestone's index is its rank.
using Milestones = std::vector<Milestone>;

Milestones BuildMilestones(const MilestoneRepository& records, const CurrencyAmounts& balances);

// The highest milestone that is unlocked.
std::optional<Milestone> CurrentMilestone(const Milestones& milestones);

// How many ranks the last `newTrophies` have brought. The total and the rank are those after the gain.
int CountNewRanks(const MilestoneRepository& records, int totalTrophies, int newTrophies, int currentRank);

// The first rank that unlocks the feature with this lower-case id.
std::optional<int> RankThatUnlocks(const MilestoneRepository& records, std::string_view id);

}  // namespace Gavelon
