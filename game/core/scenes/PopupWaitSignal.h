#pragma once

#include <string>

#include "game/Gavelon.h"

namespace Gavelon {

// While it is on the signal board, a popup keeps the player from doing anything but wait.
struct PopupWaitSignal {
  std::string customMessageLocalize;  // the key of what it says
};

}  // namespace Gavelon
