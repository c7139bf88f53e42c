#pragma once

#include <optional>
#include <string>

#include "game/auction/room/IAuctionRoom.h"
#include "game/progression/league/LeagueRules.h"

// What the rows of a match's result mean for a player.

namespace Gavelon {

// Whether the matches of a player of this rank score in the league.
bool ScoresInLeague(const GetPlayerLeagueResult& league, int rank);
int LeaguePointsOf(const Results& row);

// Also on the SignalBoard, from the results of an event's match until the lobby has shown the prize.
struct EventAuctionResults {
  int PlayerPosition = 0;  // 0 is the first place
  std::string EventId;
};

// The place of the local player; empty when the match was no event's.
std::optional<EventAuctionResults> EventResultOf(const IAuctionRoom& room);
// Keeps the result, also over a kill, until the lobby has shown the prize.
void StoreEventResult(const EventAuctionResults& result);
std::optional<EventAuctionResults> GetStoredEventResult();  // the signed-in player's
void ForgetEventResult();

// Counts one more match in the running season, for the league's analytics. A new season starts the count again.
void SetAuctionsCountOnLeague(const GetPlayerLeagueResult& league);

}  // namespace Gavelon
