#pragma once

#include <boost/describe/enum.hpp>
#include <span>
#include <string>

#include "game/progression/league/League.h"

namespace Gavelon {

enum class DivisionType { Wood, Brass, Metal, Gold };
BOOST_DESCRIBE_ENUM(DivisionType, Wood, Brass, Metal, Gold)

// At the top and at the bottom, the result is the division itself. Nobody is promoted from Metal to Gold.
DivisionType GetAboveLeagueDivisionType(DivisionType division);
DivisionType GetBellowLeagueDivisionType(DivisionType division);

// Where a position leads after the season. One that would go both ways goes up.
enum class LeagueMove { Up, None, Down };
LeagueMove MoveOf(const LeagueDivision& division, int position);

// The rewards of the first prize band that covers the position; empty when none does.
std::span<const RewardConfig> RewardsOfPosition(const LeagueDivision& division, int position);

// The player's standing in the league.
struct GetPlayerLeagueResult {
  League currentLeague;
  PlayerLeague playerLeague;
  int minimumLevelToJoinLeague = 0;  // a rank; the largest int when no milestone unlocks the league

  bool IsLeagueActive() const { return currentLeague.status == LeagueStatus::ACTIVE; }
  bool HasPlayerEverBeenInLeague() const { return !playerLeague.id.empty(); }
  bool IsPlayerInCurrentLeague() const;

  // Null when the player has never been in a league, or the response lacks their division or row.
  const LeagueDivision* GetDivision() const;
  const LeagueScore* GetScore() const;
  int GetPosition() const;  // 0 without a row

  std::string GetPlayerDivisionId() const;
  DivisionType GetPlayerDivisionType() const;  // Wood without a known division

  LeagueMove GetPlayerMove() const;  // None without a position
  bool HasPlayerBeenPromoted() const { return GetPlayerMove() == LeagueMove::Up; }
  bool HasPlayerBeenDemoted() const { return GetPlayerMove() == LeagueMove::Down; }
};

}  // namespace Gavelon
