#pragma once

#include "engine/ui/Shapes.h"
#include "game/Gavelon.h"

namespace Gavelon {

// The street with the first storage lot, behind everything.
void AddStreet(Under root);

// What the player sees from the first frame to the lobby's door: the street, and the game's name on a sign.
void AddTitleScreen(Under root);

}  // namespace Gavelon
