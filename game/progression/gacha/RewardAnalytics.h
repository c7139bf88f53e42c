#pragma once

#include <string>
#include <vector>

#include "engine/core/Owner.h"
#include "engine/core/Task.h"
#include "game/core/config/RewardConfig.h"

namespace Gavelon {

// The name of a reward's kind in reports: things go by their type, and balances by their id.
std::string ReportedKindOf(const std::string& rewardType, const std::string& rewardId);

// Reports rewards that the player has just received, each as a "kv_virtual_transaction" from `source`. `creditOf` gives
// a reward's name in the report; one without a name is left out. The report waits for the new balances, and lacks those
// that can't be read.
Task<> LogRewardTransactions(Ref<Owner> owner, std::vector<RewardConfig> rewards,
                             std::string (*creditOf)(const RewardConfig& reward), std::string source);

}  // namespace Gavelon
