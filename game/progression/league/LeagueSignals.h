#pragma once

#include "game/progression/league/LeagueRules.h"

namespace Gavelon {

// On the signal board: the parameter of a league's scene.
struct LeagueInfoSignal {
  GetPlayerLeagueResult playerLeagueResult;
};

}  // namespace Gavelon
