#include "game/auction/results/ResultsRules.h"

#include <algorithm>

#include "framework/core/persistence/KvPlayerPrefs.h"
#include "game/core/constants/PlayerPrefsConstants.h"

namespace Gavelon {

int PlaceOf(const Results& row, std::span<const Results> rows) {
  const auto isBetter = [&](const Results& other) { return other.PlayerProfit > row.PlayerProfit; };
  return 1 + static_cast<int>(std::ranges::count_if(rows, isBetter));
}

bool ScoresInLeague(const GetPlayerLeagueResult& league, int rank) {
  return league.IsLeagueActive() && rank >= league.minimumLevelToJoinLeague;
}

int LeaguePointsOf(const Results& row) { return std::max(row.PlayerProfit, 0); }

void SetAuctionsCountOnLeague(const GetPlayerLeagueResult& league) {
  using Keys = AnalyticsRakingConstants;
  int count = KvPlayerPrefs::GetOrDefault(Keys::CountOfPlayedAuction, 0);
  if (KvPlayerPrefs::GetOrDefault(Keys::LastCountPlayedAuctionLeagueId, "") != league.currentLeague.id) {
    KvPlayerPrefs::Set(Keys::LastCountPlayedAuctionLeagueId, league.currentLeague.id);
    KvPlayerPrefs::Set(Keys::ShouldLogStartLeague, true);
    count = 0;
  }
  KvPlayerPrefs::Set(Keys::CountOfPlayedAuction, count + 1);
}

}  // namespace Gavelon
