#pragma once

#include <optional>

#include "engine/core/Lock.h"
#include "engine/core/Owner.h"
#include "engine/core/Task.h"
#include "game/progression/league/LeagueRules.h"

namespace Gavelon {

class CurrencyModel;
class GameApiClient;
class MilestoneRepository;

// The league service. Nothing is cached: each call sends its request. A failed request or an unreadable response is
// logged, and the result is empty.
class LeagueController : public Owner {
 public:
  LeagueController(GameApiClient& client, CurrencyModel& balances, const MilestoneRepository& milestoneRecords)
      : api(client), currencyModel(balances), milestones(milestoneRecords) {}

  // Only the first `topAvatars` rows come with an avatar.
  Task<std::optional<GetPlayerLeagueResult>> GetPlayerLeague(int topAvatars = 20);

  // Claims the prize of the league's last season. When it has arrived, the pictures of that season's players are
  // deleted, and the analytics get the result. The caches of all that a prize can be are stale afterwards, also when
  // the claim has failed: its response may have been lost.
  Task<std::optional<PlayerLeagueRewardResult>> GetLeagueReward(GetPlayerLeagueResult league);
  bool IsClaiming() const { return claiming.IsTaken(); }

  Task<bool> ShouldShowLeagueOnboarding();
  void MarkLeagueOnboardingSeen();

 private:
  Task<GetPlayerLeagueResult> FetchPlayerLeague(int topAvatars);
  Task<PlayerLeagueRewardResult> ClaimReward();
  template <class Result>
  Task<std::optional<Result>> EmptyOnFailure(Task<Result> request);

  GameApiClient& api;
  CurrencyModel& currencyModel;
  const MilestoneRepository& milestones;
  Lock claiming;
};

}  // namespace Gavelon
