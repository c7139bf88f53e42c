#pragma once

#include <string>
#include <vector>

#include "game/core/config/EntityRepository.h"
#include "game/core/config/RewardConfig.h"

namespace Gavelon {

// One level of the player's career.
struct MilestoneConfig {
  int rank = 0;                       // screens show one more
  int trophies = 0;                   // how many it takes, counted from the start of the career
  std::vector<RewardConfig> rewards;  // in the order in which they are shown
  std::vector<std::string> unlocks;   // features, in lower case; see UnlockId

  void Init(JsonNode node);
};

inline std::string KeyOf(const MilestoneConfig& milestone) { return std::to_string(milestone.rank); }

// The configuration lists all ranks from 0 upwards: a milestone's place in GetAllConfigs() is its rank.
class MilestoneRepository : public EntityRepository<MilestoneConfig> {};

}  // namespace Gavelon
