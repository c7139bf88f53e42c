#pragma once

#include <string>

#include "game/Gavelon.h"

namespace Gavelon {

// The new rank has unlocked a feature.
struct MilestoneUnlockedSignal {
  std::string unlockedId;  // lower case
};

// A sale has earned trophies. The open screen's trophy sequence plays all that are pending: the values are only for
// other listeners. Dispatch it after the sale's balances have arrived.
struct ProgressionTrophiesRankEarnedSignal {
  int trophiesEarned = 0;
  int rankEarned = 0;
  int beforeTrophies = 0;  // despite their names, the total and the rank after the sale
  int beforeRank = 0;
};

}  // namespace Gavelon
