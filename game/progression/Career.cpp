#include "game/progression/Career.h"

#include "framework/core/signals/GameServices.h"
#include "game/progression/cities/CityRules.h"
#include "game/progression/milestones/MilestoneRules.h"

namespace Gavelon {

CareerProperties CareerOf(const CurrencyAmounts& balances) {
  const auto& milestones = GameServices::GetService<MilestoneRepository>();
  const auto milestone = CurrentMilestone(BuildMilestones(milestones, balances));
  const auto city = CurrentCity(OrderCities(GameServices::GetService<CityRepository>(), milestones, balances));
  return {.TrophiesToNextRank = milestone ? milestone->TrophiesToNextRank : 0, .CityId = city ? city->Config->Id : ""};
}

}  // namespace Gavelon
