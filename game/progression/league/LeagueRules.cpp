#include "game/progression/league/LeagueRules.h"

#include <algorithm>

#include "engine/data/Enum.h"
#include "engine/data/Text.h"

namespace Gavelon {

DivisionType GetAboveLeagueDivisionType(DivisionType division) {
  using enum DivisionType;
  return division == Wood ? Brass : division == Brass ? Metal : division;
}

DivisionType GetBellowLeagueDivisionType(DivisionType division) {
  using enum DivisionType;
  return division == Gold ? Metal : division == Metal ? Brass : Wood;
}

LeagueMove MoveOf(const LeagueDivision& division, int position) {
  if (position <= division.Promotes) return LeagueMove::Up;
  return position > division.GroupSize - division.Demotes ? LeagueMove::Down : LeagueMove::None;
}

std::span<const RewardConfig> RewardsOfPosition(const LeagueDivision& division, int position) {
  for (const LeaguePrize& prize : division.Prizes)
    if (prize.PositionStart <= position && position <= prize.PositionEnd) return prize.Rewards;
  return {};
}

bool GetPlayerLeagueResult::IsPlayerInCurrentLeague() const {
  return !currentLeague.id.empty() && playerLeague.group.contains(currentLeague.id);
}

const LeagueDivision* GetPlayerLeagueResult::GetDivision() const {
  const auto& divisions = currentLeague.config.Divisions;
  const auto found = std::ranges::find(divisions, playerLeague.divisionOrder, &LeagueDivision::Order);
  return HasPlayerEverBeenInLeague() && found != divisions.end() ? &*found : nullptr;
}

const LeagueScore* GetPlayerLeagueResult::GetScore() const {
  const auto found = std::ranges::find(playerLeague.scores, playerLeague.id, &LeagueScore::userId);
  return HasPlayerEverBeenInLeague() && found != playerLeague.scores.end() ? &*found : nullptr;
}

int GetPlayerLeagueResult::GetPosition() const { return GetScore() ? GetScore()->position : 0; }
std::string GetPlayerLeagueResult::GetPlayerDivisionId() const { return GetDivision() ? GetDivision()->Id : ""; }

DivisionType GetPlayerLeagueResult::GetPlayerDivisionType() const {
  const std::string id = GetPlayerDivisionId();
  if (const auto number = ParseInt(id)) return static_cast<DivisionType>(*number);
  return EnumValue<DivisionType>(id).value_or(DivisionType::Wood);
}

LeagueMove GetPlayerLeagueResult::GetPlayerMove() const {
  return GetDivision() && GetPosition() > 0 ? MoveOf(*GetDivision(), GetPosition()) : LeagueMove::None;
}

}  // namespace Gavelon
