#pragma once

#include <string>

#include "engine/core/Owner.h"
#include "engine/core/Task.h"
#include "game/Gavelon.h"
#include "game/auction/room/AuctionSignals.h"

namespace Gavelon {

// Takes a seat in the city or event and opens the match. It makes up to three attempts, and reports each to the
// analytics. If all fail, or the server refuses the seat, it just ends. The back key gives up at once.
//
// No further attempt starts after the lobby has gone. The running one still opens its match, even over the router,
// because the player would otherwise pay for a match that they never see.
Task<> StartMatch(AuctionArenaParams arena, std::string power0, std::string power1, Ref<Owner> lobby);

}  // namespace Gavelon
