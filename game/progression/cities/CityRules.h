#pragma once

#include <optional>
#include <vector>

#include "game/core/currencies/CurrencyAmounts.h"
#include "game/progression/cities/CityConfig.h"
#include "game/progression/milestones/MilestoneConfig.h"

namespace Gavelon {

struct CityProgression {
  const CityConfig* Config = nullptr;
  bool Unlocked = false;  // the server lists it among the player's cities
};

// All cities, by the rank of the milestone that rewards them. Those of no milestone come last.
std::vector<CityProgression> OrderCities(const CityRepository& cities, const MilestoneRepository& milestones,
                                         const CurrencyAmounts& balances);

// The last city that is unlocked.
std::optional<CityProgression> CurrentCity(const std::vector<CityProgression>& ordered);

// The level, not the rank, of the last milestone that rewards the city.
std::optional<int> LevelThatOpens(const CityConfig& city, const MilestoneRepository& milestones);

// A city without entry records is free.
int EntryFee(const CityConfig& city);
// Whether the player has the city's minimum money on top of its fee.
bool CanAffordMatch(const CityConfig& city, const CurrencyAmounts& balances);

// The two conditions for entering a city or an event.
bool HasMinimumMoney(const CityConfig& city, const CurrencyAmounts& balances);
bool MeetsEntryCost(const CityConfig& city, const CurrencyAmounts& balances);

}  // namespace Gavelon
