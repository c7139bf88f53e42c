#pragma once

#include "engine/core/Object.h"
#include "game/Gavelon.h"

namespace Gavelon {

// Explains the league page by page: when the player first may join one, and from the ranking.
void BuildLeagueOnboardingPopup(Object& root);

// For a player who isn't in the running season: how to join it, or that there is none. Receives a LeagueInfoSignal.
void BuildPopupPlayerOffLeague(Object& root);

}  // namespace Gavelon
