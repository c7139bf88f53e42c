#pragma once

#include "game/progression/league/League.h"
#include "game/progression/league/LeagueRules.h"

// What the league reports to the analytics.

namespace Gavelon {

void SetRankingProperties(const GetPlayerLeagueResult& league);

// Reports the season in which the player now plays, once. The results of their first match in it have asked for that.
void LogLeagueStart(const GetPlayerLeagueResult& league);

// The player has claimed the prize of a season.
void LogLeagueFinishedClaim(const GetPlayerLeagueResult& league, const PlayerLeagueRewardResult& claim);

}  // namespace Gavelon
