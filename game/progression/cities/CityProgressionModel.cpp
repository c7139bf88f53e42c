#include "game/progression/cities/CityProgressionModel.h"

#include "game/core/currencies/CurrencyModel.h"

namespace Gavelon {

Task<std::vector<CityProgression>> CityProgressionModel::GetCities() {
  co_return OrderCities(cities, milestones, *co_await currencyModel.Require());
}

Task<std::vector<CityProgression>> CityProgressionModel::GetUnlockedCities() {
  std::vector<CityProgression> unlocked = co_await GetCities();
  std::erase_if(unlocked, [](const CityProgression& city) { return !city.Unlocked; });
  co_return unlocked;
}

Task<std::optional<CityProgression>> CityProgressionModel::GetCurrentCity() {
  co_return CurrentCity(co_await GetCities());
}

Task<bool> CityProgressionModel::HasMinimumMoneyForCity(std::string configId) {
  const CityConfig* city = cities.GetConfig(configId);
  if (!city) co_return false;
  co_return HasMinimumMoney(*city, *co_await currencyModel.Require());
}

Task<bool> CityProgressionModel::HasMinimumEntryCostForCity(std::string configId) {
  const CityConfig* city = cities.GetConfig(configId);
  if (!city) co_return false;
  co_return MeetsEntryCost(*city, *co_await currencyModel.Require());
}

}  // namespace Gavelon
