#pragma once

#include "engine/ui/Button.h"
#include "game/Gavelon.h"

namespace Gavelon {

// Builds the PowerView in the scene of a lot's HUD, and lays the look of a broken button over its bid button.
void AddPowerView(Object& hudRoot, Button& bidButton);

}  // namespace Gavelon
