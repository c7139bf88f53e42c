#pragma once

#include <string>

#include "engine/core/Object.h"
#include "game/Gavelon.h"

namespace Gavelon {

// The popups that say why the game can't go on. At most one of them is open at a time.

// The player can close it, and the game keeps retrying behind it. Does nothing if one of the three is open already.
void OpenConnectionErrorPopup(std::string errorCode);

// These two can't be closed, and they replace whichever of the three is open.
void OpenRequiredUpdatePopup();     // its button opens the app store
void OpenServerMaintenancePopup();  // its button reopens the router

void BuildPopUpUI(Object& root);

}  // namespace Gavelon
