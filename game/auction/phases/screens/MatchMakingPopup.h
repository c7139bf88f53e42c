#pragma once

#include "engine/core/Object.h"
#include "game/Gavelon.h"

namespace Gavelon {

// Introduces the players of a match: a card with face, name and level for each, the local player's first.
void BuildMatchMakingPopup(Object& root);

}  // namespace Gavelon
