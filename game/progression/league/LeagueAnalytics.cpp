#include "game/progression/league/LeagueAnalytics.h"

#include "engine/data/Enum.h"
#include "framework/core/analytics/KvAnalytics.h"
#include "framework/core/persistence/KvPlayerPrefs.h"
#include "game/core/constants/AnalyticsConstants.h"
#include "game/core/constants/PlayerPrefsConstants.h"

namespace Gavelon {

using Keys = AnalyticsRakingConstants;
using Parameters = AnalyticsEventParametersConstants;

static std::string NameOf(DivisionType division) {
  const std::string_view name = EnumName(division);
  return name.empty() ? std::to_string(static_cast<int>(division)) : std::string(name);
}

void SetRankingProperties(const GetPlayerLeagueResult& league) {
  using Names = AnalyticsRakingUserPropertyNameConstants;
  const bool isIn = league.IsPlayerInCurrentLeague();
  auto& analytics = KvAnalytics::Instance();
  analytics.SetUserProperty(Names::CurrentLeagueId, isIn ? league.playerLeague.leagueId : "");
  analytics.SetUserProperty(Names::CurrentLeagueTier, isIn ? NameOf(league.GetPlayerDivisionType()) : "");
  analytics.SetUserProperty(Names::CurrentLeaguePosition, std::to_string(isIn ? league.GetPosition() : 0));
  analytics.SetUserProperty(Names::CurrentLeagueParticipant, isIn ? "1" : "0");
}

void LogLeagueStart(const GetPlayerLeagueResult& league) {
  if (!league.IsLeagueActive() || !league.IsPlayerInCurrentLeague()) return;
  if (!KvPlayerPrefs::GetOrDefault(Keys::ShouldLogStartLeague, false)) return;
  KvPlayerPrefs::Set(Keys::ShouldLogStartLeague, false);
  const League& season = league.currentLeague;
  KvPlayerPrefs::Set(Keys::EndDateCurrentPlayerLeague, season.endDate.ToLocal().Format(DateTime::GeneralPattern));
  KvAnalytics::Instance().SendEvent(
      AnalyticsRakingEventNameConstants::LeagueStartedEventName,
      {{Parameters::LeagueId, league.playerLeague.leagueId},
       {Parameters::LeagueCounter, KvPlayerPrefs::GetOrDefault(Keys::CountOfPlayedAuction, 0)},
       {Parameters::LastLeaguePrizeId, KvPlayerPrefs::GetOrDefault(Keys::LastPrizedId, "")},
       {Parameters::StartDateTime, season.startDate.ToLocal().Format(DateTime::GeneralPattern)}});
}

void LogLeagueFinishedClaim(const GetPlayerLeagueResult& league, const PlayerLeagueRewardResult& claim) {
  const std::string& id = league.playerLeague.leagueId;
  const bool wasCounted = KvPlayerPrefs::GetOrDefault(Keys::LastCountPlayedAuctionLeagueId, "") == id;
  KvPlayerPrefs::Set(Keys::LastPrizedId, id);
  KvAnalytics::Instance().SendEvent(
      AnalyticsRakingEventNameConstants::LeagueFinishedEventName,
      {{Parameters::LeagueId, id},
       {Parameters::EndDateTime, KvPlayerPrefs::GetOrDefault(Keys::EndDateCurrentPlayerLeague, "")},
       {Parameters::PlayerRank, std::to_string(league.playerLeague.divisionOrder)},
       {Parameters::PlayerScore, league.GetScore() ? league.GetScore()->score : 0},
       {Parameters::LeagueCounter, wasCounted ? KvPlayerPrefs::GetOrDefault(Keys::CountOfPlayedAuction, 0) : 0},
       {Parameters::LeagueResult, league.GetPosition()},
       {Parameters::RankingResult, league.HasPlayerBeenPromoted()  ? "1"
                                   : league.HasPlayerBeenDemoted() ? "-1"
                                                                   : "0"},
       {Parameters::GachaId, claim.rewards.empty() ? "" : claim.rewards.front().rewardId}});
}

}  // namespace Gavelon
