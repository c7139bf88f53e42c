#include "game/progression/events/EventsConfig.h"

namespace Gavelon {

void EventPrize::Init(JsonNode node) {
  position = node["position"].Text();
  rewards = RecordsOf<RewardConfig>(node["rewards"]);
}

static DateTime RequireUtcDate(JsonNode node) {
  const std::optional<DateTime> date = DateTime::Parse(node.Text());
  if (!date) node.Refuse("a date");
  return date->Kind() == DateTimeKind::Unspecified ? date->WithKind(DateTimeKind::Utc) : date->ToUtc();
}

void EventsConfig::Init(JsonNode node) {
  CityConfig::Init(node);
  Description = node["description"].Text();
  StartDate = RequireUtcDate(node["startDate"]);
  EndDate = RequireUtcDate(node["endDate"]);
  EntryCostType = node["entryCostType"].Text();
  EventEntryCost = node["entryCost"].Int();
  Prizes = RecordsOf<EventPrize>(node["prizes"]);
  MaxEventItems = node["maxEventItems"].Int();
}

}  // namespace Gavelon
