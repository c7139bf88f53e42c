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

}  // namespace Gavelon
