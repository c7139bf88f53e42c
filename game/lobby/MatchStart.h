#pragma once

#include <string>

#include "engine/core/Owner.h"
#include "engine/core/Task.h"
#include "game/Gavelon.h"

namespace Gavelon {

// Joins a match in the city or event, and returns whether it succeeded. It makes up to three attempts, and reports each
// to the analytics. AuctionConnectionService then has the room. No further attempt starts after the owner has gone.
Task<bool> TakeSeat(Ref<Owner> owner, std::string cityId, std::string power0, std::string power1);

}  // namespace Gavelon
