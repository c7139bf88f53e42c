#pragma once

#include <array>
#include <string>

#include "engine/core/Owner.h"
#include "engine/core/Task.h"
#include "game/Gavelon.h"

namespace Gavelon {

class CurrencyModel;

// What the game reports of its players, in the words that the reports have always used: how long loading takes, on how
// many days they play, what they own, which screens they see.
//
//   GameServices::GetService<AnalyticsService>().UpdateCurrentScreen(ScreenAnalyticConstants::StoreScreen);
class AnalyticsService : public Owner {
 public:
  explicit AnalyticsService(CurrencyModel& currencyModel);

  // Each pass through the router begins here.
  void StartRouterFlow();
  float TimeSinceConnectionStart() const;  // seconds

  // The player can play. Only the first of all is reported.
  void LogLoadToHub() { LogLoaded("hub screen"); }
  void LogLoadToReconnect() { LogLoaded("reconnect"); }

  // See ScreenAnalyticConstants.
  void UpdateCurrentScreen(std::string screenName);

 private:
  void SetExperimentUserProperty();
  void UpdateNumberOfDaysPlayedProperty();
  Task<> UpdateCurrencyUserProperties();
  void LogLoaded(const char* location);

  CurrencyModel& balances;
  bool loggedStartingTime = false;
  double startRouterFlowTime = 0;
  std::array<std::string, 3> screens;  // the current one first
};

}  // namespace Gavelon
