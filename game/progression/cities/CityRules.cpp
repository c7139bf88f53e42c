#include "game/progression/cities/CityRules.h"

#include <algorithm>
#include <cstdint>
#include <limits>

#include "game/core/constants/ContentConstants.h"

namespace Gavelon {

// Only a milestone's first city counts, and of two milestones with the same city the later one.
static int RankOf(const CityConfig& city, const MilestoneRepository& milestones) {
  int rank = std::numeric_limits<int>::max();
  for (const MilestoneConfig& milestone : milestones.GetAllConfigs()) {
    const auto reward = std::ranges::find(milestone.rewards, RewardTypes::CITY, &RewardConfig::rewardType);
    if (reward != milestone.rewards.end() && reward->rewardId == city.Id) rank = milestone.rank;
  }
  return rank;
}

std::vector<CityProgression> OrderCities(const CityRepository& cities, const MilestoneRepository& milestones,
                                         const CurrencyAmounts& balances) {
  std::vector<CityProgression> ordered;
  for (const CityConfig& city : cities.GetAllConfigs())
    ordered.push_back({&city, std::ranges::find(balances.Cities, city.Id) != balances.Cities.end()});
  std::ranges::stable_sort(ordered, {}, [&](const CityProgression& city) { return RankOf(*city.Config, milestones); });
  return ordered;
}

std::optional<CityProgression> CurrentCity(const std::vector<CityProgression>& ordered) {
  const auto current = std::ranges::find(ordered.rbegin(), ordered.rend(), true, &CityProgression::Unlocked);
  return current == ordered.rend() ? std::nullopt : std::optional(*current);
}

std::optional<int> LevelThatOpens(const CityConfig& city, const MilestoneRepository& milestones) {
  std::optional<int> level;
  for (const MilestoneConfig& milestone : milestones.GetAllConfigs())
    for (const RewardConfig& reward : milestone.rewards)
      if (reward.rewardType == RewardTypes::CITY && reward.rewardId == city.Id) level = milestone.rank + 1;
  return level;
}

int EntryFee(const CityConfig& city) { return city.EntryCost.empty() ? 0 : city.EntryCost.front().amount; }

bool CanAffordMatch(const CityConfig& city, const CurrencyAmounts& balances) {
  return balances.SoftCurrency >= std::int64_t{city.MinimumMoney} + EntryFee(city);
}

bool HasMinimumMoney(const CityConfig& city, const CurrencyAmounts& balances) {
  return balances.SoftCurrency >= city.MinimumMoney;
}

bool MeetsEntryCost(const CityConfig& city, const CurrencyAmounts& balances) {
  return std::ranges::all_of(city.EntryCost, [&](const EntryCostConfig& entry) {
    if (entry.entryId == CurrencyAmounts::SoftCurrencyString) return balances.SoftCurrency >= entry.amount;
    if (entry.entryId == CurrencyAmounts::HardCurrencyString) return balances.HardCurrency >= entry.amount;
    if (entry.entryId == CurrencyAmounts::RankString) return balances.Rank >= entry.amount;
    return true;
  });
}

}  // namespace Gavelon
