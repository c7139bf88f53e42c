#pragma once

#include <string>
#include <vector>

#include "game/Gavelon.h"

namespace Gavelon {

// What the boss of a new city says to a player who has reached its level. Not every level has a dialog.
struct UnlockLevelDialog {
  int Rank = 0;
  std::string BossImage;
  std::vector<std::string> DialogKeys;
};

// Null if the rank has none.
const UnlockLevelDialog* FindUnlockLevelDialog(int rank);

}  // namespace Gavelon
