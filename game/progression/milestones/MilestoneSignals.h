#pragma once

#include <string>

#include "game/Gavelon.h"

namespace Gavelon {

// A match or a sale has raised the player's rank.
struct MilestoneProgressionNewRankSignal {
  int newRank = 0;
};

// The new rank has unlocked a feature.
struct MilestoneUnlockedSignal {
  std::string unlockedId;  // lower case
};

}  // namespace Gavelon
