#pragma once

#include "engine/ui/Widgets.h"
#include "game/Gavelon.h"

namespace Gavelon {

// Adds the backdrop of all start-up scenes: the storage yard and the game's name. The yard is centred on a screen of
// any shape, and ends this far below the middle. Panels stay below it.
inline constexpr float YardBelowMiddle = 190;
void AddTitleScreen(WidgetParent root);

}  // namespace Gavelon
