#pragma once

#include "engine/core/Object.h"
#include "game/Gavelon.h"

namespace Gavelon {

// The pawn shop in three pictures. No screen opens it: the tutorial shows the shop itself.
void BuildPawnshopOnboarding(Object& root);

}  // namespace Gavelon
