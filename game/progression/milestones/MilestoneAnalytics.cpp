#include "game/progression/milestones/MilestoneAnalytics.h"

#include <algorithm>
#include <fmt/ranges.h>
#include <optional>
#include <ranges>

#include "framework/core/analytics/KvAnalytics.h"
#include "framework/core/signals/GameServices.h"
#include "game/characters/roster/CharacterModel.h"
#include "game/core/analytics/AnalyticsService.h"
#include "game/core/constants/AnalyticsConstants.h"
#include "game/core/constants/ContentConstants.h"
#include "game/core/currencies/CurrencyModel.h"

namespace Gavelon {
namespace {

// Things are reported by their type, and balances by their id.
const std::string& KindOf(const RewardConfig& reward) {
  static constexpr std::string_view Things[] = {RewardTypes::CITY, RewardTypes::ITEM, RewardTypes::CHARACTER_TOKEN,
                                                RewardTypes::GACHA, RewardTypes::CHARACTER};
  return std::ranges::count(Things, reward.rewardType) ? reward.rewardType : reward.rewardId;
}

void LogMilestoneUnlockedAnalytics(const MilestoneConfig& milestone) {
  const auto list = [&](auto field) {
    return fmt::format("{}", fmt::join(milestone.rewards | std::views::transform(field), ","));
  };
  KvAnalytics::Instance().SendEvent("milestone_unlocked", {{"level_unlocked", milestone.rank + 1},
                                                           {"rewarded_type", list(KindOf)},
                                                           {"rewarded_id", list(&RewardConfig::rewardId)},
                                                           {"rewarded_amount", list(&RewardConfig::amount)}});
}

Task<std::optional<int>> TokensOf(Ref<AnalyticsService>, std::string characterId) {
  const auto roster = co_await GameServices::GetService<CharacterModel>().GetCharacters();
  if (!roster) co_return std::nullopt;
  const auto character = std::ranges::find(*roster, characterId, &CharacterResponse::id);
  co_return character == roster->end() ? std::nullopt : std::optional(character->tokens);
}

// How much the player has of the reward's kind now. Empty for a kind that isn't reported, and when a request fails.
Task<std::optional<int>> BalanceOf(Ref<AnalyticsService> owner, RewardConfig reward) {
  const std::string& kind = KindOf(reward);
  if (kind == RewardTypes::CHARACTER_TOKEN) co_return co_await TokensOf(owner, reward.rewardId);
  const bool isSoft = kind == CurrencyAmounts::SoftCurrencyString;
  if (!isSoft && kind != CurrencyAmounts::HardCurrencyString) co_return std::nullopt;
  const auto balances = co_await GameServices::GetService<CurrencyModel>().Get();
  if (!balances) co_return std::nullopt;
  co_return isSoft ? balances->SoftCurrency : balances->HardCurrency;
}

Task<> LogMilestoneVirtualTransaction(Ref<AnalyticsService> owner, std::vector<RewardConfig> rewards) {
  std::vector<std::string> current, delta, credit;
  for (const RewardConfig& reward : rewards) {
    const std::optional<int> balance = co_await BalanceOf(owner, reward);
    if (!balance) continue;
    current.push_back(std::to_string(*balance));
    delta.push_back(std::to_string(reward.amount));
    credit.push_back(KindOf(reward));
  }
  GameServices::GetService<VirtualOffersAndTransactionsAnalytics>().LogVirtualTransaction(
      current, delta, credit, ScreenAnalyticConstants::MilestonesScreen);
}

}  // namespace

void DispatchMilestoneUnlockedEvent(const MilestoneConfig& milestone) {
  LogMilestoneUnlockedAnalytics(milestone);
  LogMilestoneVirtualTransaction(GameServices::GetService<AnalyticsService>(), milestone.rewards);
}

}  // namespace Gavelon
