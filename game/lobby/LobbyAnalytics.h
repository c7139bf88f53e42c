#pragma once

#include <string>

#include "engine/core/Owner.h"
#include "engine/core/Task.h"
#include "game/Gavelon.h"

namespace Gavelon {

// Sends the event of a screen, with what the player could do in the pawn shop at that moment.
Task<> LogAccessWithPawnShop(Ref<Owner> screen, std::string event);

}  // namespace Gavelon
