#include "game/progression/league/LeagueConfig.h"

#include "engine/data/Enum.h"

namespace Gavelon {

void LeaguePrize::Init(JsonNode node) {
  GroupRangeId = node["groupRangeId"].Text();
  PositionStart = node["positionStart"].Int();
  PositionEnd = node["positionEnd"].Int();
  Rewards = RecordsOf<RewardConfig>(node["rewards"]);
}

void LeagueDivision::Init(JsonNode node) {
  Id = node["id"].Text();
  Name = node["Name"].Text();  // with a capital, unlike all others
  GroupSize = node["groupSize"].Int();
  Promotes = node["promotes"].Int();
  Demotes = node["demotes"].Int();
  Order = node["order"].Int();
  Prizes = RecordsOf<LeaguePrize>(node["prizes"]);
}

void LeagueConfig::Init(JsonNode node) {
  Name = node["name"].Text();
  ReadNumber(node["activeTimeHours"], ActiveTimeHours);
  ReadNumber(node["downTimeHours"], DownTimeHours);
  ReadNumber(node["lateRegisterUntilHours"], LateRegisterUntilHours);
  Measure = EnumValue<LeagueMeasure>(node["measure"].Text()).value_or(LeagueMeasure::undefined);
  Divisions = RecordsOf<LeagueDivision>(node["divisions"]);
}

}  // namespace Gavelon
