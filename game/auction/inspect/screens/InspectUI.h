#pragma once

#include "engine/core/Object.h"
#include "game/Gavelon.h"

namespace Gavelon {

// The panel that counts the inspect phase down. When the bidding starts, it leaves and unloads its scene.
void AddInspectCountdown(Object& root);

}  // namespace Gavelon
