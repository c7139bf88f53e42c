/*
 * Turns the state of the game into analytics user properties and events, which go out through the
 * KvAnalytics singleton. Constructing the service reports the experiments, sets the default
 * platforms, subscribes to balance updates and counts the day; afterwards each balance update
 * reports level, city and wallet again. Loading times and screens are reported when callers say
 * so. The day count is kept in the player prefs and outlasts a run, while the screen history, the
 * timer and the flag for the loading event live as long as the object.
 */
#include "game/core/analytics/AnalyticsService.h"

#include <algorithm>
#include <utility>

#include "engine/core/Clock.h"
#include "framework/core/analytics/KvAnalytics.h"
#include "framework/core/app/KvApp.h"
#include "framework/core/persistence/KvPlayerPrefs.h"
#include "framework/services/remoteconfig/IRemoteConfig.h"
#include "game/core/currencies/CurrencyModel.h"

namespace Gavelon {

static void SetProperty(const std::string& name, const std::string& value) {
  KvAnalytics::Instance().SetUserProperty(name, value);
}
static void SetProperty(const std::string& name, int value) { SetProperty(name, std::to_string(value)); }

AnalyticsService::AnalyticsService(CurrencyModel& currencyModel, CareerReader careerReader)
    : balances(currencyModel), readCareer(careerReader) {
  SetExperimentUserProperty();
  KvAnalytics::Instance().SetDefaultPlatforms({KvAnalytics::FACEBOOK_ANALYTICS_PLATFORM,
                                               KvAnalytics::BACKEND_ANALYTICS_PLATFORM,
                                               KvAnalytics::ATTRIBUTION_ANALYTICS_PLATFORM});
  balances.OnUpdateCache.Listen(*this, [this] { UpdateCurrencyUserProperties(); });
  UpdateNumberOfDaysPlayedProperty();
}

void AnalyticsService::SetExperimentUserProperty() {
  for (int number = 1; number <= 4; ++number) {
    const std::string key = Format("experiment_{0}", number);
    const std::string value = KvApp::RemoteConfig().GetValue<std::string>(key).value_or("");
    // A key that is missing, blank or set to the word "empty" sends no property.
    if (!value.empty() && value != "empty") SetProperty(key, value);
  }
}

void AnalyticsService::UpdateNumberOfDaysPlayedProperty() {
  static constexpr const char* NumberOfDays = "NUMBER_OF_DAYS_PLAYED";
  static constexpr const char* LastDay = "LAST_DAY_PLAYED";
  const DateTime today = System<Clock>().UtcNow().Date();
  // Compares UTC dates without the time of day, so a second start on the same day changes nothing.
  // A start seven days later adds one, not seven: a stored 1 becomes 2. With nothing stored, the
  // default date differs from today and the count begins at 1.
  if (KvPlayerPrefs::GetOrDefault(LastDay, DateTime()) == today) return;
  const int days = KvPlayerPrefs::GetOrDefault(NumberOfDays, 0) + 1;
  SetProperty("days_played", days);
  KvPlayerPrefs::Set(NumberOfDays, days);
  KvPlayerPrefs::Set(LastDay, today);
}

Task<> AnalyticsService::UpdateCurrencyUserProperties() {
  const auto owned = co_await balances.Get();
  // Without balances nothing is sent, and the properties reported earlier stand.
  if (!owned) co_return;
  const CareerProperties career = readCareer(*owned);
  // Rank counts from zero and the reported level from one: rank 2 is level 3.
  SetProperty("current_level", owned->Rank + 1);
  SetProperty("current_xp", owned->Trophies);
  SetProperty("next_level_xp_total", career.TrophiesToNextRank);
  SetProperty("max_arena_unlocked", career.CityId);
  SetProperty("current_wallet_sc", owned->SoftCurrency);
  SetProperty("current_wallet_hc", owned->HardCurrency);
  SetProperty("current_wallet_energy", owned->Energy);
  SetProperty("calculator_wallet", owned->CalculatorPower);
  SetProperty("bidboom_wallet", owned->StopPower);
}

void AnalyticsService::StartRouterFlow() { startRouterFlowTime = System<Clock>().RealTime(); }

// Before the first StartRouterFlow() the start is 0, so this returns the clock's whole reading.
float AnalyticsService::TimeSinceConnectionStart() const {
  return static_cast<float>(System<Clock>().RealTime() - startRouterFlowTime);
}

void AnalyticsService::LogLoaded(const char* location) {
  // Sets the flag and reads its old value in one step: the first call gets false and goes on,
  // later ones return, whichever location they name.
  if (std::exchange(loggedStartingTime, true)) return;
  KvAnalytics::Instance().SendEvent("time_to_load_game",
                                    {{"time", static_cast<float>(System<Clock>().RealTime())}, {"location", location}});
}

void AnalyticsService::UpdateCurrentScreen(std::string screenName) {
  // Makes room at the front and drops the oldest screen; writing first would lose the screen that
  // was current. When Store follows Lobby and Auction, the list becomes Store, Lobby, Auction.
  std::shift_right(screens.begin(), screens.end(), 1);
  screens[0] = std::move(screenName);
  SetProperty("screen_current", screens[0]);
  SetProperty("screen_previous1", screens[1]);
  SetProperty("screen_previous2", screens[2]);
  KvAnalytics::Instance().SetScreen(screens[0]);
}

}  // namespace Gavelon
