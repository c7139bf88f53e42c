#pragma once

#include "localservices/Transaction.h"

namespace LocalServices {

// Grants the next chest of the content's round of timed chests. It takes a free slot, and without one
// it is the pending chest. An older pending chest is lost.
void GrantTimedChest(Player& player, const Transaction& transaction);

}  // namespace LocalServices
