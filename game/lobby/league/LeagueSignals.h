#pragma once

#include <optional>

#include "game/lobby/league/LeagueRules.h"

namespace Gavelon {

// On the signal board: the parameter of a league's scene.
struct LeagueInfoSignal {
  GetPlayerLeagueResult playerLeagueResult;
};

// The popup of a season's end has closed.
struct LeagueRewardReceivedSignal {
  std::optional<PlayerLeagueRewardResult> LeagueReward;  // empty unless the claim has succeeded
};

}  // namespace Gavelon
