#pragma once

#include <vector>

#include "engine/core/Task.h"
#include "game/Gavelon.h"

namespace Gavelon {

class Match;

// Lets the player collect these lots, one after the other. It is only a show: the server has already booked them.
//
//   the camera travels → the door opens under "CollectUI" → taps, until the lot is empty → its profit, for 5 s
//
// A lot is open for at least 4 s before its profit is shown. In the tutorial it also waits for CanGotoResult.
Task<> CollectAuctionReward(Ref<Match> match, std::vector<int> wonLots);

}  // namespace Gavelon
