#pragma once

#include <string>
#include <vector>

#include "game/core/config/EntityRepository.h"
#include "game/core/config/RewardConfig.h"

namespace Gavelon {

// A gift that the server gives to individual players.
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
