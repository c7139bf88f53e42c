#pragma once

#include "engine/ui/Widgets.h"
#include "game/Gavelon.h"

namespace Gavelon {

// The street with the first storage lot, behind everything.
void AddStreet(WidgetParent root);

// What the player sees from the first frame to the lobby's door: the street, and the game's name on a sign.
void AddTitleScreen(WidgetParent root);

}  // namespace Gavelon
