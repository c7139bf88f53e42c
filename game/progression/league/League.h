#pragma once

#include <boost/describe/enum.hpp>
#include <string>
#include <vector>

#include "engine/data/DateTime.h"
#include "game/progression/league/LeagueConfig.h"

// What the server reports of a league: the season, and the player's group in it. The server schedules the seasons,
// fills the groups, keeps the scores and decides the prizes.

namespace Gavelon {

struct LeagueConstants {
  static constexpr char AVATAR_IMG_PREFIX[] = "league_";  // before a user id: the id of that player's pictures
};

enum class LeagueStatus { ACTIVE, SCHEDULED, ENDED, UNDEFINED };
BOOST_DESCRIBE_ENUM(LeagueStatus, ACTIVE, SCHEDULED, ENDED, UNDEFINED)

// One season.
struct League {
  std::string id;  // empty when the server has none
  std::string name;
  int season = 0;
  DateTime startDate;  // both UTC
  DateTime endDate;
  LeagueStatus status = LeagueStatus::UNDEFINED;
  LeagueConfig config;

  // Throws a JsonError when a date or the configuration is there and can't be read.
  void Init(JsonNode node);
};

// One row of a group's ranking.
struct LeagueScore {
  std::string userId;
  std::string name;
  std::string avatarJson;  // empty when there is none, or none that can be decoded
  int position = 0;        // the first is 1
  int score = 0;

  void Init(JsonNode node);
};

// The group in which the player plays, or has played last.
struct PlayerLeague {
  std::string id;     // the player's user id; empty when they have never been in a league
  std::string group;  // contains the id of its season
  std::string leagueId;
  int divisionOrder = 0;
  bool ended = false;
  bool rewarded = false;
  std::vector<LeagueScore> scores;  // by position

  void Init(JsonNode node);
};

struct PlayerLeagueRewardResult {
  PlayerLeague playerLeague;
  std::vector<RewardConfig> rewards;  // the server has granted them
};

}  // namespace Gavelon
