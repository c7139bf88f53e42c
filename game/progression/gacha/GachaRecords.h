#pragma once

#include <boost/describe/class.hpp>
#include <boost/describe/enum.hpp>
#include <string>
#include <vector>

#include "engine/data/DateTime.h"
#include "game/core/api/ApiRecords.h"
#include "game/core/api/EarnedClaims.h"
#include "game/progression/gacha/GachaConfig.h"

namespace Gavelon {

// The server keeps a chest OPENING until it is opened. Once its time has passed, it is ready.
enum class GachaTimerState { LOCKED = 0, OPENING = 1 };
BOOST_DESCRIBE_ENUM(GachaTimerState, LOCKED, OPENING)

// A chest in one of the player's slots.
struct GachaTimer {
  std::string Id;
  std::string ChestId;
  GachaTimerState State = GachaTimerState::LOCKED;
  DateTime Expiration;  // UTC; of an OPENING chest
};

// Something that a chest has given.
struct GachaRewardResponse {
  std::string rewardId;
  std::string rewardType;
  std::string amount;  // as the server writes it
};
BOOST_DESCRIBE_STRUCT(GachaRewardResponse, (), (rewardId, rewardType, amount))

struct GachaChestRewardsResponse {
  std::vector<GachaRewardResponse> gachaRewards;
  SerializedCurrencies currencies;  // after the opening
};
BOOST_DESCRIBE_STRUCT(GachaChestRewardsResponse, (), (gachaRewards, currencies))

// The round of chests that the player wins, of which one may be pending.
struct GachaProgression {
  std::vector<std::string> gachaChestArray;
  int gachaChestPendingIndex = -1;  // -1: none
};
BOOST_DESCRIBE_STRUCT(GachaProgression, (), (gachaChestArray, gachaChestPendingIndex))

// An opened chest, to be revealed.
struct GachaOpenResponse {
  GachaChestRewardsResponse Rewards;
  GachaChestConfig Config;
  EarnedClaim Claim = {};  // which the reveal settles
};

}  // namespace Gavelon
