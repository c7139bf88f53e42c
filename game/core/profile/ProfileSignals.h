#pragma once

#include <string>

#include "game/Gavelon.h"

namespace Gavelon {

// The server has stored a new name of the player.
struct OnUpdatePlayerNameSignal {
  std::string PlayerName;
};

// The player has confirmed a name in the name panel, changed or not.
struct PlayerNameChangedSignal {
  std::string playerName;
};

// A match or a sale has raised the player's rank.
struct MilestoneProgressionNewRankSignal {
  int newRank = 0;
};

}  // namespace Gavelon
