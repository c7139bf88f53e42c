#pragma once

#include <string>
#include <vector>

#include "engine/data/DateTime.h"
#include "game/core/config/RewardConfig.h"
#include "game/progression/cities/CityConfig.h"

namespace Gavelon {

struct EventPrize {
  std::string position;  // "1" for the first place
  std::vector<RewardConfig> rewards;

  void Init(JsonNode node);
};

// A city that is open for a limited time and has prizes of its own.
struct EventsConfig : CityConfig {
  std::string Description;
  DateTime StartDate;  // both UTC
  DateTime EndDate;
  std::string EntryCostType;
  int EventEntryCost = 0;
  std::vector<EventPrize> Prizes;  // by place
  int MaxEventItems = 0;

  void Init(JsonNode node);
};

class EventsRepository : public EntityRepository<EventsConfig> {};

}  // namespace Gavelon
