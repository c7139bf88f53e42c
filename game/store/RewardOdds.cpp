#include "game/store/RewardOdds.h"

#include <algorithm>

#include "framework/core/logging/KvDebug.h"
#include "game/core/constants/ContentConstants.h"

namespace Gavelon {

static void AddProbability(std::vector<RewardOdds>& odds, const GachaQualityRewardConfig& reward) {
  const auto same = std::ranges::find_if(odds, [&](const RewardOdds& known) {
    return known.Reward.rewardType == reward.rewardType && known.Reward.rewardId == reward.rewardId &&
           known.Reward.amount == reward.amount;
  });
  if (same == odds.end())
    odds.push_back({reward, reward.probability});
  else
    same->Percent += reward.probability;
}

std::vector<RewardOdds> OddsOf(const StoreItemConfig& offer, const GachaRepository& chests,
                               const GachaQualityRepository& tables) {
  std::vector<RewardOdds> odds;
  for (const RewardConfig& reward : offer.Rewards) {
    if (reward.rewardType != RewardTypes::GACHA) continue;
    const GachaChestConfig* chest = chests.FindConfig(reward.rewardId);
    if (!chest)
      KvDebug::LogError("[StoreDetailUI] Could not populate gacha rewards. Chest config not found. Id=" +
                        reward.rewardId);
    for (const std::string& id : chest ? chest->rewardQualityId : std::vector<std::string>())
      if (const GachaQualityConfig* table = tables.FindConfig(id))
        for (const GachaQualityRewardConfig& drawn : table->rewards) AddProbability(odds, drawn);
  }
  float total = 0;
  for (const RewardOdds& each : odds) total += each.Percent;
  for (RewardOdds& each : odds) each.Percent = total > 0 ? each.Percent / total * 100 : 0;
  return odds;
}

int CountRewards(const StoreItemConfig& offer, const GachaRepository& chests) {
  int count = 0;
  for (const RewardConfig& reward : offer.Rewards) {
    const auto* chest = reward.rewardType == RewardTypes::GACHA ? chests.FindConfig(reward.rewardId) : nullptr;
    if (chest) count += reward.amount * static_cast<int>(chest->rewardQualityId.size());
  }
  return count;
}

}  // namespace Gavelon
