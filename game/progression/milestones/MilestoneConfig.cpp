#include "game/progression/milestones/MilestoneConfig.h"

#include <algorithm>
#include <iterator>
#include <string_view>

#include "engine/data/Text.h"
#include "game/core/constants/ContentConstants.h"

namespace Gavelon {

// The display order: places, characters, tokens, chests, items, money, and then everything else.
static int OrderOf(const RewardConfig& reward) {
  static constexpr std::string_view First[] = {RewardTypes::CITY, RewardTypes::CHARACTER, RewardTypes::CHARACTER_TOKEN,
                                               RewardTypes::GACHA, RewardTypes::ITEM};
  const int place = static_cast<int>(std::ranges::find(First, reward.rewardType) - std::begin(First));
  const bool isOther = place == std::size(First) && reward.rewardId != "softCurrency";
  return isOther ? place + 1 : place;
}

// Skips only the unreadable reward: dropping its milestone would shift all higher ranks down.
static std::vector<RewardConfig> ReadRewards(JsonNode list) {
  std::vector<RewardConfig> rewards;
  for (JsonNode node : list.Items()) {
    try {
      node["amount"].RequireInt();
      rewards.emplace_back().Init(node);
    } catch (const JsonError& error) {
      LogMalformed("milestone reward", node["rewardId"].Text(), error);
    }
  }
  std::ranges::stable_sort(rewards, {}, OrderOf);
  return rewards;
}

void MilestoneConfig::Init(JsonNode node) {
  rank = node["rank"].Int();
  trophies = node["trophies"].Int();
  rewards = ReadRewards(node["rewards"]);
  for (JsonNode id : node["unlocks"].Items()) unlocks.push_back(ToLower(id.Text()));
}

}  // namespace Gavelon
