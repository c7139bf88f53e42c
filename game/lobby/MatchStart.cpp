#include "game/lobby/MatchStart.h"

#include "engine/core/Scenes.h"
#include "engine/core/Waits.h"
#include "framework/core/logging/KvDebug.h"
#include "framework/core/signals/GameServices.h"
#include "framework/core/ui/KvBackKeyManager.h"
#include "game/auction/match/MatchAnalytics.h"
#include "game/auction/room/AuctionConnectionService.h"
#include "game/auction/room/GameServerConnectionAnalytics.h"
#include "game/core/api/GameApiClient.h"
#include "game/core/api/RequestSignals.h"
#include "game/core/constants/SceneNameConstants.h"
#include "game/core/currencies/CurrencyModel.h"
#include "game/core/router/RouterService.h"
#include "game/core/scenes/WithRecord.h"

namespace Gavelon {

namespace {

constexpr int Attempts = 3;
constexpr double SecondsAfterFailure = 0.5;

struct Seat {
  std::shared_ptr<AuctionRoom> Room;  // null if the attempt has failed
  bool IsRefused = false;
};

Seat NoSeat(const std::exception& error, bool isRefused = false) {
  KvDebug::LogError(error.what(), "LobbyController", SourceTypes::Game);
  GameServerConnectionAnalytics::LogConnectionStatusFail(error.what());
  return {.IsRefused = isRefused};
}

Task<Seat> TryToConnect(std::string cityId, std::string power0, std::string power1) {
  try {
    co_return {co_await GameServices::GetService<AuctionConnectionService>().ConnectToNewRoom(cityId, power0, power1)};
  } catch (const RequestFailureException& failure) {
    co_return NoSeat(failure, failure.IsRefusal());
  } catch (const std::exception& error) {
    co_return NoSeat(error);
  }
}

// The player lacks something that the game believes they have: a match that was settled without this device may have
// cost the coins.
void ShowWhatThePlayerHas() {
  GameServices::GetService<SignalDispatcher>().Dispatch<InvalidateInventoryAndCurrenciesSignal>();
  GameServices::GetService<CurrencyModel>().DispatchBalances();
}

}  // namespace

Task<> StartMatch(AuctionArenaParams arena, std::string power0, std::string power1, Ref<Owner> lobby) {
  bool hasGivenUp = false;
  const Subscription backKey = KvBackKeyManager::Instance().RegisterRecurringBackKeyEvent([&hasGivenUp] {
    hasGivenUp = true;
    GameServices::GetService<AuctionConnectionService>().GiveUp();
  });
  for (int attempt = 0; attempt < Attempts && lobby; ++attempt) {
    const auto connecting = TryToConnect(arena.CityId, power0, power1);
    co_await Until([&] { return connecting.IsFinished() || hasGivenUp; });
    if (!connecting.IsFinished()) co_return;  // but the player takes a seat that has just arrived
    const auto [room, isRefused] = co_await connecting;
    if (isRefused) co_return ShowWhatThePlayerHas();
    if (room) {
      auto& analytics = GameServices::GetService<MatchAnalytics>();
      analytics.LogMatchRequest(arena.CityId);
      analytics.LogPowerSelectAnalytics(power0, arena.CityId, room->GetRoomId());  // the match doesn't wait for it
      co_await System<Scenes>().Load(SceneNameConstants::GameMain, WithRecord(arena));
      co_return;
    }
    co_await Seconds(SecondsAfterFailure);
    if (hasGivenUp) co_return;
    // When the identity service has forgotten the player, the router logs them in again, or shows the login screen.
    if (GameApiClient::SignedInUser().empty())
      co_return GameServices::GetService<RouterService>().OpenRouter(RoutingSource::Disconnected);
  }
}

}  // namespace Gavelon
