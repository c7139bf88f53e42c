#pragma once

#include "localservices/Transaction.h"

namespace LocalServices {

// Grants the next chest of the content's round of timed chests. It takes a free slot. Without one it is the pending
// chest, in place of an older one.
void GrantTimedChest(Player& player, const Transaction& transaction);

}  // namespace LocalServices
