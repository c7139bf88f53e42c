#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/core/Owner.h"
#include "engine/core/Task.h"
#include "framework/core/signals/SignalDispatcher.h"
#include "game/notifications/LocalNotificationController.h"
#include "game/progression/league/LeagueRules.h"

namespace Gavelon {

class LeagueController;

// The reminders of the league's season: its start, its second day, its last hours and its end. The last three are only
// for players who take part.
//
// They go by the player's standing when their first profile arrived, because a request before the login would fail. If
// that request fails, there are none.
class RankingNotifications final : public INotificationProvider, public Owner {
 public:
  RankingNotifications(LeagueController& leagueService, SignalDispatcher& signals);

  std::vector<KvLocalNotification> OnApplicationLoseFocusNotificationsList() override;

 private:
  Task<> QueryLeague();

  LeagueController& leagues;
  std::string queriedUser;
  Task<> query;
  std::optional<GetPlayerLeagueResult> league;
};

}  // namespace Gavelon
