#pragma once

#include <array>
#include <string>

#include "engine/core/Owner.h"
#include "engine/core/Task.h"
#include "game/Gavelon.h"

namespace Gavelon {

class CurrencyModel;
struct CurrencyAmounts;

// The user properties that take the milestones and cities of the configuration besides the balances.
struct CareerProperties {
  int TrophiesToNextRank = 0;
  std::string CityId;
};
using CareerReader = CareerProperties (*)(const CurrencyAmounts& balances);

// The game's general analytics: loading times, days played, balances and the current screen.
//
//   GameServices::GetService<AnalyticsService>().UpdateCurrentScreen(ScreenAnalyticConstants::StoreScreen);
class AnalyticsService : public Owner {
 public:
  AnalyticsService(CurrencyModel& currencyModel, CareerReader careerReader);

  // Starts the timer of TimeSinceConnectionStart(); each loading sequence calls it.
  void StartRouterFlow();
  float TimeSinceConnectionStart() const;  // seconds

  // Report that the game has become playable. Only the first of these calls in a run sends an event.
  void LogLoadToHub() { LogLoaded("hub screen"); }
  void LogLoadToReconnect() { LogLoaded("reconnect"); }

  // Reports level, city and wallet. Runs by itself whenever balances arrive; call it when the configuration changes.
  Task<> UpdateCurrencyUserProperties();

  // See ScreenAnalyticConstants.
  void UpdateCurrentScreen(std::string screenName);

 private:
  void SetExperimentUserProperty();
  void UpdateNumberOfDaysPlayedProperty();
  void LogLoaded(const char* location);

  CurrencyModel& balances;
  CareerReader readCareer;
  bool loggedStartingTime = false;
  double startRouterFlowTime = 0;
  std::array<std::string, 3> screens;  // the current one first
};

}  // namespace Gavelon
