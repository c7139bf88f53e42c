#pragma once

#include "engine/ui/Widgets.h"
#include "game/Gavelon.h"

namespace Gavelon {

// Adds the background: the street with the first storage lot.
void AddStreet(WidgetParent root);

// Adds the backdrop of all start-up scenes: the street and the game's name.
void AddTitleScreen(WidgetParent root);

}  // namespace Gavelon
