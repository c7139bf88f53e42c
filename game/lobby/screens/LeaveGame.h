#pragma once

#include "engine/core/Object.h"
#include "game/Gavelon.h"

namespace Gavelon {

// The popup that the back key opens on the lobby's main view. Yes quits the game; No and the back key close it.
void BuildLeaveGame(Object& root);

}  // namespace Gavelon
