#pragma once

#include "engine/core/Task.h"
#include "game/progression/gacha/GachaRecords.h"

namespace Gavelon {

// Plays the reveal of an opened chest over whatever is open, and ends when it has gone. Reveals take turns; the router
// cancels those that wait. The rewards are the player's already, so nothing is lost with a reveal.
Task<> RevealChest(GachaOpenResponse opened);

}  // namespace Gavelon
