#include "game/progression/league/League.h"

#include <algorithm>

#include "engine/data/Enum.h"
#include "engine/data/Rounding.h"
#include "game/characters/avatars/AvatarCustomizationResponse.h"

namespace Gavelon {

static DateTime ParseTimer(JsonNode node) {
  if (node.Text().empty()) return {};
  const std::optional<DateTime> date = DateTime::Parse(node.Text());
  if (!date) node.Refuse("a date");
  return date->ToUtc();
}

// The season's configuration is a JSON document inside a text.
static LeagueConfig ParseConfig(JsonNode node) {
  LeagueConfig config;
  if (!node || (node.IsText() && node.Text().empty())) return config;
  const JsonDocument document(node.Text());
  if (!document.Root().IsObject()) node.Refuse("the text of a JSON object");
  config.Init(document.Root());
  return config;
}

void League::Init(JsonNode node) {
  id = node["id"].Text();
  name = node["name"].Text();
  season = RoundHalfToEven(node["season"].Number());
  startDate = ParseTimer(node["startDate"]);
  endDate = ParseTimer(node["endDate"]);
  status = EnumValue<LeagueStatus>(node["status"].Text()).value_or(LeagueStatus::UNDEFINED);
  config = ParseConfig(node["config"]);
}

void LeagueScore::Init(JsonNode node) {
  userId = node["userId"].Text();
  name = node["name"].Text();
  avatarJson = AvatarCustomizationResponse{.data = node["avatar"]["data"].Text()}.AvatarJson();
  position = node["position"].Int();
  score = node["score"].Int();
}

void PlayerLeague::Init(JsonNode node) {
  id = node["id"].Text();
  group = node["group"].Text();
  leagueId = node["league"].Text();
  divisionOrder = node["divisionOrder"].Int();
  ended = node["ended"].Bool();
  rewarded = node["rewarded"].Bool();
  scores = RecordsOf<LeagueScore>(node["scores"]);
  std::ranges::stable_sort(scores, {}, &LeagueScore::position);
}

}  // namespace Gavelon
