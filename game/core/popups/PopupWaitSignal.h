#pragma once

#include <string>

#include "game/Gavelon.h"

namespace Gavelon {

// While this is on the signal board, the please-wait popup covers the game and blocks taps and the back key. After ten
// seconds it gives way, and takes the signal off the board.
struct PopupWaitSignal {
  std::string customMessageLocalize;  // the localization key of the message
};

}  // namespace Gavelon
