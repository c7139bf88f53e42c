#pragma once

#include <vector>

#include "engine/data/Random.h"
#include "localservices/rooms/AuctionState.h"
#include "localservices/rooms/Venue.h"

namespace LocalServices {

// A lot with its secrets: the boxes' contents and the value.
LotState DrawLot(const Venue& venue, Random& random);
// The same lot without them, as the players see it until the sale.
LotState Sealed(LotState lot);

// The loose things and those in the boxes.
std::vector<ItemState> ThingsIn(const LotState& lot);

// What somebody who knows all prices, but no secret, expects the lot to be worth: the list prices of the loose things,
// and an average box for each closed one.
double FairGuess(const LotState& lot, const Venue& venue);

}  // namespace LocalServices
