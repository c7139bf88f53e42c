#include "game/auction/results/ResultsRules.h"

#include <algorithm>
#include <boost/describe/class.hpp>

#include "framework/core/persistence/KvPlayerPrefs.h"
#include "framework/core/signals/GameServices.h"
#include "framework/core/signals/SignalBoard.h"
#include "game/auction/room/AuctionSignals.h"
#include "game/core/api/GameApiClient.h"
#include "game/core/constants/PlayerPrefsConstants.h"

namespace Gavelon {

static constexpr char EventResultKey[] = "lastEventResult";

namespace {

struct StoredEventResult {
  std::string GameUserId;
  std::string EventId;
  int Place = 0;
};
BOOST_DESCRIBE_STRUCT(StoredEventResult, (), (GameUserId, EventId, Place))

}  // namespace

bool ScoresInLeague(const GetPlayerLeagueResult& league, int rank) {
  return league.IsLeagueActive() && rank >= league.minimumLevelToJoinLeague;
}

int LeaguePointsOf(const Results& row) { return std::max(row.PlayerProfit, 0); }

std::optional<EventAuctionResults> EventResultOf(const IAuctionRoom& room) {
  const auto arena = GameServices::GetService<SignalBoard>().Look<AuctionArenaParams>();
  if (!arena || !arena->IsEvent) return std::nullopt;
  const std::vector<Results> rows = room.GetResults();
  const auto own = std::ranges::find(rows, room.GetLocalPlayerData().PlayerId,
                                     [](const Results& row) { return row.PlayerData.PlayerId; });
  if (own == rows.end()) return std::nullopt;
  return EventAuctionResults{.PlayerPosition = own->Place - 1, .EventId = arena->CityId};
}

void StoreEventResult(const EventAuctionResults& result) {
  KvPlayerPrefs::Set(EventResultKey,
                     StoredEventResult{GameApiClient::SignedInUser(), result.EventId, result.PlayerPosition});
}

std::optional<EventAuctionResults> GetStoredEventResult() {
  const auto stored = KvPlayerPrefs::GetOrDefault(EventResultKey, StoredEventResult());
  if (stored.EventId.empty() || stored.GameUserId != GameApiClient::SignedInUser()) return std::nullopt;
  return EventAuctionResults{.PlayerPosition = stored.Place, .EventId = stored.EventId};
}

void ForgetEventResult() { KvPlayerPrefs::DeleteValue(EventResultKey); }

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
