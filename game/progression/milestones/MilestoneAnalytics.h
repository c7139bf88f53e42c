#pragma once

#include "game/progression/milestones/MilestoneConfig.h"

namespace Gavelon {

// Reports a level that the player has reached: "milestone_unlocked", then a "kv_virtual_transaction" for each reward of
// coins, gems, chests or character tokens. The transactions follow when the balances and the roster are known.
void DispatchMilestoneUnlockedEvent(const MilestoneConfig& milestone);

}  // namespace Gavelon
