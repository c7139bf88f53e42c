#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/core/Owner.h"
#include "engine/core/Task.h"
#include "game/progression/cities/CityRules.h"

namespace Gavelon {

class CurrencyModel;

// The cities as the player sees them. The server opens them; the milestones only order them. Every task throws as
// CurrencyModel::Require() does.
class CityProgressionModel : public Owner {
 public:
  CityProgressionModel(CurrencyModel& balances, const CityRepository& cityRecords,
                       const MilestoneRepository& milestoneRecords)
      : currencyModel(balances), cities(cityRecords), milestones(milestoneRecords) {}

  Task<std::vector<CityProgression>> GetCities();
  Task<std::vector<CityProgression>> GetUnlockedCities();
  Task<std::optional<CityProgression>> GetCurrentCity();

  // Both take the id of a city or of an event, and are false for an unknown one.
  Task<bool> HasMinimumMoneyForCity(std::string configId);
  Task<bool> HasMinimumEntryCostForCity(std::string configId);

 private:
  CurrencyModel& currencyModel;
  const CityRepository& cities;
  const MilestoneRepository& milestones;
};

}  // namespace Gavelon
