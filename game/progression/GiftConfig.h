#pragma once

#include <string>
#include <vector>

#include "game/core/config/EntityRepository.h"
#include "game/core/config/RewardConfig.h"

namespace Gavelon {

// What the server gives to single players.
struct GiftConfig {
  std::string id;
  std::vector<RewardConfig> giftRewards;

  void Init(JsonNode node) {
    id = node["id"].Text();
    for (JsonNode reward : node["rewards"].Items()) reward["amount"].RequireInt();
    giftRewards = RecordsOf<RewardConfig>(node["rewards"]);
  }
};

class GiftRepository : public EntityRepository<GiftConfig> {};

}  // namespace Gavelon
