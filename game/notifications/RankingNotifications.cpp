/*
 * Turns the player's league season into up to four reminders. A profile's arrival starts a query
 * for the league, whose result is kept until the game loses the focus. Then each entry of a table
 * computes its time from the season, and those still ahead become notifications. Until the query
 * has succeeded there are none.
 */
#include "game/notifications/RankingNotifications.h"

#include <utility>

#include "engine/core/Runtime.h"
#include "framework/core/logging/KvDebug.h"
#include "framework/services/localization/Localization.h"
#include "game/core/api/GameApiClient.h"
#include "game/core/api/RequestSignals.h"
#include "game/core/api/ServerClock.h"
#include "game/progression/league/LeagueController.h"

namespace Gavelon {
namespace {

// One row of the table below. The functions capture nothing, so they fit into plain pointers and
// the table can be constexpr.
struct Reminder {
  int Id;
  const char* Type;
  bool IsForMembers;
  DateTime (*Due)(const League& league);
  const char* (*Message)(int position);
};

// The rows follow the season, and the result keeps their order. The ids don't: 401 comes after
// 403, so the controller gives the end a new number when both are sent.
constexpr Reminder Reminders[] = {
    {402, "RankingStart", false, [](const League& league) { return league.startDate; },
     [](int) { return "RankingNotification_Start"; }},
    {400, "RankingSecondDay", true, [](const League& league) { return league.startDate + TimeSpan::FromDays(1); },
     [](int position) {
       if (position == 1) return "RankingNotification_D2_1pos";
       // Position 10 is the first to get the text for 10 to 20.
       return position > 9 ? "RankingNotification_D2_10-20pos" : "RankingNotification_D2_2-9pos";
     }},
    {403, "RankingLastCall", true, [](const League& league) { return league.endDate - TimeSpan::FromHours(4); },
     [](int) { return "RankingNotification_LastCall"; }},
    {401, "RankingEnd", true, [](const League& league) { return league.endDate; },
     [](int position) {
       return position == 1 ? "RankingNotification_End_1stPos" : "RankingNotification_End_OtherPlayers";
     }},
};

}  // namespace

RankingNotifications::RankingNotifications(LeagueController& leagueService, SignalDispatcher& signals)
    : leagues(leagueService) {
  signals.AddListener<GetProfileResponseSignal>(*this, [this] {
    const std::string user = GameApiClient::SignedInUser();
    // Stores the new user and compares the old one in one step, so further profiles of the same
    // user send no request.
    if (std::exchange(queriedUser, user) == user) return;
    // Stops a query for the previous user, whose late answer would otherwise replace the new
    // user's league.
    query.Stop();
    query = QueryLeague();
  });
}

Task<> RankingNotifications::QueryLeague() {
  // Emptied before the wait, so that the former standing isn't used while the request runs or
  // after it fails.
  league.reset();
  league = co_await leagues.GetPlayerLeague();
}

std::vector<KvLocalNotification> RankingNotifications::OnApplicationLoseFocusNotificationsList() {
  if (!league) return {};
  const DateTime now = System<ServerClock>().UtcNow();
  std::vector<KvLocalNotification> notifications;
  for (const Reminder& reminder : Reminders) {
    const DateTime due = reminder.Due(league->currentLeague);
    if (due <= now || (reminder.IsForMembers && !league->IsPlayerInCurrentLeague())) continue;
    // Whole seconds only; the division drops the rest.
    const std::int64_t seconds = (due - now).Ticks() / TimeSpan::TicksPerSecond;
    const std::string& message = Localization::Get(reminder.Message(league->GetPosition()));
    notifications.emplace_back(reminder.Id, "Lotreign", message, seconds, reminder.Type);
    KvDebug::Log(Format("[{0}Notification] Notification scheduled for {1} seconds.", reminder.Type, seconds));
  }
  return notifications;
}

}  // namespace Gavelon
