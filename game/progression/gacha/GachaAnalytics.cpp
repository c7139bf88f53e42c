#include "game/progression/gacha/GachaAnalytics.h"

#include <algorithm>
#include <fmt/ranges.h>
#include <ranges>

#include "engine/core/Runtime.h"
#include "engine/data/Text.h"
#include "framework/core/analytics/KvAnalytics.h"
#include "framework/core/signals/GameServices.h"
#include "game/core/analytics/AnalyticsService.h"
#include "game/core/api/ServerClock.h"
#include "game/core/constants/AnalyticsConstants.h"
#include "game/core/constants/ContentConstants.h"
#include "game/core/currencies/CurrencyAmounts.h"
#include "game/progression/gacha/RewardAnalytics.h"

namespace Gavelon {
namespace {

template <class Range, class Field>
std::string Join(const Range& range, Field field) {
  return fmt::format("{}", fmt::join(range | std::views::transform(field), ","));
}

std::string KindOf(const GachaRewardResponse& reward) { return ReportedKindOf(reward.rewardType, reward.rewardId); }

std::string CreditOf(const RewardConfig& reward) {
  static constexpr std::string_view Balances[] = {CurrencyAmounts::SoftCurrencyString,
                                                  CurrencyAmounts::HardCurrencyString, CurrencyAmounts::StopPowerString,
                                                  CurrencyAmounts::CalculatorPowerString};
  if (reward.rewardType == RewardTypes::CHARACTER_TOKEN) return "CharacterToken: " + reward.rewardId;
  return std::ranges::count(Balances, reward.rewardId) ? reward.rewardId : "";
}

void LogTransactions(const std::vector<GachaRewardResponse>& received) {
  std::vector<RewardConfig> rewards;
  for (const auto& [id, type, amount] : received)
    if (const auto number = ParseInt(amount)) rewards.push_back({id, type, *number});
  LogRewardTransactions(GameServices::GetService<AnalyticsService>(), rewards, CreditOf,
                        ScreenAnalyticConstants::GachaOpenScreen);
}

struct Opening {
  int Stash = 0;
  int Seconds = 0;  // since the chest was unlocked
  bool WasLocked = false;
  int Price = 0;
};

void LogOpening(const GachaOpenResponse& opened, const Opening& opening) {
  const auto& rewards = opened.Rewards.gachaRewards;
  KvAnalytics::Instance().SendEvent("gacha_open", {{"gacha_id", opened.Config.id},
                                                   {"gacha_type", opened.Config.type},
                                                   {"gacha_stash", opening.Stash},
                                                   {"rewarded_type", Join(rewards, KindOf)},
                                                   {"rewarded_id", Join(rewards, &GachaRewardResponse::rewardId)},
                                                   {"rewarded_amount", Join(rewards, &GachaRewardResponse::amount)},
                                                   {"standard_time", opened.Config.openTimeSeconds},
                                                   {"opening_time", opening.Seconds},
                                                   {"other_gacha_opening", opening.WasLocked ? 1 : 0},
                                                   {"currency_paid", CurrencyAmounts::HardCurrencyString},
                                                   {"currency_value", opening.Price}});
  LogTransactions(rewards);
}

}  // namespace

void LogGachaUnlocked(const GachaTimer& timer, const std::vector<GachaTimer>& slots) {
  const GachaChestConfig& chest = *GameServices::GetService<GachaRepository>().GetConfig(timer.ChestId);
  KvAnalytics::Instance().SendEvent("gacha_start_unlock", {{"gacha_id", chest.id},
                                                           {"gacha_type", chest.type},
                                                           {"standard_time", chest.openTimeSeconds},
                                                           {"gacha_unique_id", timer.Id},
                                                           {"gachas_slots_states", Join(slots, &GachaTimer::ChestId)}});
}

void LogGachaOpen(const GachaOpenResponse& opened, int stash) { LogOpening(opened, {.Stash = stash}); }

void LogGachaTimerOpen(const GachaOpenResponse& opened, const GachaTimer& timer, int price) {
  if (timer.State == GachaTimerState::LOCKED) return LogOpening(opened, {.WasLocked = true, .Price = price});
  const double secondsLeft = std::max(0.0, (timer.Expiration - System<ServerClock>().UtcNow()).TotalSeconds());
  LogOpening(opened, {.Seconds = static_cast<int>(opened.Config.openTimeSeconds - secondsLeft), .Price = price});
}

void LogGachaCaught(int stash) { KvAnalytics::Instance().SendEvent("gacha_caught", {{"gacha_stash", stash}}); }

}  // namespace Gavelon
