#pragma once

#include "localservices/Transaction.h"

namespace LocalServices {

// Counts the profit of a finished match. From the league's rank on, the first match of a season also joins it, however
// late, unless the prize of an earlier season is still to be claimed.
void ScoreInLeague(Player& player, int profit, const Transaction& transaction);

}  // namespace LocalServices
