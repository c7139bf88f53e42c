#include "game/lobby/MatchStart.h"

#include "engine/core/Waits.h"
#include "framework/core/analytics/KvAnalytics.h"
#include "framework/core/logging/KvDebug.h"
#include "framework/core/signals/GameServices.h"
#include "game/auction/match/MatchAnalytics.h"
#include "game/auction/room/AuctionConnectionService.h"

namespace Gavelon {

namespace {

constexpr int Attempts = 3;
constexpr double SecondsAfterFailure = 0.5;

// Null if the attempt fails.
Task<std::shared_ptr<AuctionRoom>> TryToConnect(Ref<Owner>, std::string cityId, std::string power0,
                                                std::string power1) {
  try {
    co_return co_await GameServices::GetService<AuctionConnectionService>().ConnectToNewRoom(cityId, power0, power1);
  } catch (const std::exception& error) {
    KvDebug::LogError(error.what(), "LobbyController", SourceTypes::Game);
    KvAnalytics::Instance().SendEvent("match_failed_to_connect", {{"error_message", error.what()}});
    co_return nullptr;
  }
}

}  // namespace

Task<bool> TakeSeat(Ref<Owner> owner, std::string cityId, std::string power0, std::string power1) {
  for (int attempt = 0; attempt < Attempts; ++attempt) {
    if (const auto room = co_await TryToConnect(owner, cityId, power0, power1)) {
      auto& analytics = GameServices::GetService<MatchAnalytics>();
      analytics.LogMatchRequest(cityId);
      analytics.LogPowerSelectAnalytics(power0, cityId, room->GetRoomId());  // not awaited: the match starts anyway
      co_return true;
    }
    co_await Seconds(SecondsAfterFailure);
  }
  co_return false;
}

}  // namespace Gavelon
