#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "game/core/config/EntityRepository.h"
#include "game/core/config/RewardConfig.h"

namespace Gavelon {

enum class LeagueMeasure { auctionProfit, undefined };
BOOST_DESCRIBE_ENUM(LeagueMeasure, auctionProfit, undefined)

// What the places from PositionStart to PositionEnd get.
struct LeaguePrize {
  std::string GroupRangeId;
  int PositionStart = 0;
  int PositionEnd = 0;
  std::vector<RewardConfig> Rewards;

  void Init(JsonNode node);
};

struct LeagueDivision {
  std::string Id;
  std::string Name;
  int GroupSize = 0;
  int Promotes = 0;  // how many go up, and down, after a season
  int Demotes = 0;
  int Order = 0;
  std::vector<LeaguePrize> Prizes;

  void Init(JsonNode node);
};

// The rules of a season. Each league that the server runs brings its own; the configuration has those of the next.
struct LeagueConfig {
  std::string Name;
  double ActiveTimeHours = 0;
  double DownTimeHours = 0;
  double LateRegisterUntilHours = 0;
  LeagueMeasure Measure = LeagueMeasure::undefined;
  std::vector<LeagueDivision> Divisions;

  void Init(JsonNode node);
};

class LeagueRepository : public SingleConfigRepository<LeagueConfig> {};

}  // namespace Gavelon
