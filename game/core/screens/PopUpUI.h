#pragma once

#include <string>

#include "engine/core/Object.h"
#include "game/Gavelon.h"

namespace Gavelon {

// Why the game can't go on. One popup tells it, over whatever is there; while it is on the screen, it stays as it is.
void OpenConnectionErrorPopup(std::string errorCode);  // the player can close it; the game tries on behind it
void OpenRequiredUpdatePopup();                        // leads to the store, and nowhere else
void OpenServerMaintenancePopup();                     // starts the game anew

void BuildPopUpUI(Object& root);

}  // namespace Gavelon
