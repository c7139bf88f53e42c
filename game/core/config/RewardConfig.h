#pragma once

#include <string>

#include "engine/data/Json.h"
#include "game/Gavelon.h"

namespace Gavelon {

// What a milestone, an event, a gift, a league or an offer gives. The types are those of RewardTypes.
struct RewardConfig {
  std::string rewardId;
  std::string rewardType;
  int amount = 0;

  void Init(JsonNode node) {
    rewardId = node["rewardId"].Text();
    rewardType = node["rewardType"].Text();
    amount = node["amount"].Int();
  }
};

}  // namespace Gavelon
