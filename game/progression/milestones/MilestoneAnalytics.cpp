#include "game/progression/milestones/MilestoneAnalytics.h"

#include <algorithm>
#include <fmt/ranges.h>
#include <ranges>

#include "framework/core/analytics/KvAnalytics.h"
#include "framework/core/signals/GameServices.h"
#include "game/core/analytics/AnalyticsService.h"
#include "game/core/constants/AnalyticsConstants.h"
#include "game/core/constants/ContentConstants.h"
#include "game/core/currencies/CurrencyAmounts.h"
#include "game/progression/gacha/RewardAnalytics.h"

namespace Gavelon {
namespace {

std::string KindOf(const RewardConfig& reward) { return ReportedKindOf(reward.rewardType, reward.rewardId); }

void LogMilestoneUnlockedAnalytics(const MilestoneConfig& milestone) {
  const auto list = [&](auto field) {
    return fmt::format("{}", fmt::join(milestone.rewards | std::views::transform(field), ","));
  };
  KvAnalytics::Instance().SendEvent("milestone_unlocked", {{"level_unlocked", milestone.rank + 1},
                                                           {"rewarded_type", list(KindOf)},
                                                           {"rewarded_id", list(&RewardConfig::rewardId)},
                                                           {"rewarded_amount", list(&RewardConfig::amount)}});
}

std::string CreditOf(const RewardConfig& reward) {
  static constexpr std::string_view Counted[] = {RewardTypes::CHARACTER_TOKEN, RewardTypes::GACHA,
                                                 CurrencyAmounts::SoftCurrencyString,
                                                 CurrencyAmounts::HardCurrencyString};
  return std::ranges::count(Counted, KindOf(reward)) ? KindOf(reward) : "";
}

}  // namespace

void DispatchMilestoneUnlockedEvent(const MilestoneConfig& milestone) {
  LogMilestoneUnlockedAnalytics(milestone);
  LogRewardTransactions(GameServices::GetService<AnalyticsService>(), milestone.rewards, CreditOf,
                        ScreenAnalyticConstants::MilestonesScreen);
}

}  // namespace Gavelon
