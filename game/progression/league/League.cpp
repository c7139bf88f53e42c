#include "game/progression/league/League.h"

#include <algorithm>

#include "engine/data/Enum.h"
#include "engine/data/Rounding.h"
#include "game/characters/avatars/AvatarCustomizationResponse.h"
#include "game/core/api/GameApiClient.h"

namespace Gavelon {

static DateTime ParseTimer(JsonNode node, const GameApiClient& api) {
  if (node.Text().empty()) return {};
  const std::optional<DateTime> date = api.ToLocalTime(node.Text());
  if (!date) node.Refuse("a date");
  return *date;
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

void League::Init(JsonNode node, const GameApiClient& api) {
  id = node["id"].Text();
  name = node["name"].Text();
  season = RoundHalfToEven(node["season"].Number());
  startDate = ParseTimer(node["startDate"], api);
  endDate = ParseTimer(node["endDate"], api);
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
