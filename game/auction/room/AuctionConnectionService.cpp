#include "game/auction/room/AuctionConnectionService.h"

#include <cmath>

#include "framework/core/logging/KvDebug.h"
#include "framework/core/persistence/KvPlayerPrefs.h"
#include "framework/core/signals/GameServices.h"
#include "framework/core/signals/SignalBoard.h"
#include "game/auction/room/AuctionSignals.h"
#include "game/auction/room/MatchMakingClient.h"
#include "game/characters/roster/CharacterModel.h"
#include "game/core/api/Endpoints.h"
#include "game/core/api/RequestHeader.h"
#include "game/core/api/RequestSignals.h"
#include "game/core/api/ServerClock.h"
#include "game/core/constants/PlayerPrefsConstants.h"
#include "game/progression/events/EventsConfig.h"
#include "game/progression/milestones/MilestoneProgressionModel.h"

namespace Gavelon {

namespace {

constexpr double LongestMatch = 60;  // minutes, with the time in which its players may still return

bool CanStillRun(const AuctionConnectionData& match) {
  return std::abs((System<ServerClock>().UtcNow() - match.StartTime).TotalMinutes()) < LongestMatch;
}

std::shared_ptr<AuctionRoom> CreateRoom(std::string endpoint) {
  auto handler = std::make_unique<ConnectionHandler>();
  handler->ConnectToServer(std::move(endpoint));
  return std::make_shared<AuctionRoom>(std::move(handler));
}

// A restart has emptied the board, and without this record an event's match would end as an ordinary one.
void PublishArena(const std::string& cityId) {
  const bool isEvent = GameServices::GetService<EventsRepository>().FindConfig(cityId);
  GameServices::GetService<SignalBoard>().Publish(AuctionArenaParams{cityId, isEvent});
}

}  // namespace

AuctionConnectionService::AuctionConnectionService(SignalDispatcher& dispatcher) {
  dispatcher.AddListener<GameUserChangedSignal>(*this, [this] { DisposeCurrentRoom(); });
}

Task<std::shared_ptr<AuctionRoom>> AuctionConnectionService::ConnectToNewRoom(std::string cityId, std::string power0,
                                                                              std::string power1) {
  const int request = ++newestRequest;
  const auto room = Endpoints::IsLocalHostGameServerEnabled() ? co_await JoinDevelopmentServer(cityId, power0, power1)
                                                              : co_await JoinThroughMatchmaking(cityId, power0, power1);
  if (request != newestRequest) {
    room->LeaveRoom();
    co_return nullptr;
  }
  KvPlayerPrefs::Set(PlayerPrefsConstants::CURRENT_AUCTION, *room->ConnectionData());
  GameServices::GetService<MilestoneProgressionModel>().ExpectTrophies();
  SetCurrentRoom(room);
  co_return room;
}

Task<std::shared_ptr<AuctionRoom>> AuctionConnectionService::JoinThroughMatchmaking(std::string cityId,
                                                                                    std::string power0,
                                                                                    std::string power1) {
  const std::string character = GameServices::GetService<CharacterModel>().GetSelectedCharacter();
  const JsonDocument seat = co_await GameServices::GetService<MatchMakingClient>().ReserveAuctionRoom(
      cityId, character, GetGameConfigGroup(), power0, power1);
  const auto room =
      CreateRoom(Format("ws://{0}:{1}", seat["host"]["ip"].RequireText(), seat["host"]["port"].RequireInt()));
  co_await room->ConnectWithReservation(ToJson(seat["reservation"]), cityId, false);
  co_return room;
}

Task<std::shared_ptr<AuctionRoom>> AuctionConnectionService::JoinDevelopmentServer(std::string cityId,
                                                                                   std::string power0,
                                                                                   std::string power1) {
  const auto room = CreateRoom(Endpoints::GetAuctionEndpoint());
  co_await room->Connect(cityId, power0, power1);
  co_return room;
}

bool AuctionConnectionService::HasActiveAuction() const {
  return KvPlayerPrefs::HasKey(PlayerPrefsConstants::CURRENT_AUCTION);
}

Task<std::shared_ptr<AuctionRoom>> AuctionConnectionService::ReconnectToActiveRoom() {
  AuctionConnectionData stored;
  if (!KvPlayerPrefs::TryGet(PlayerPrefsConstants::CURRENT_AUCTION, stored)) throw AuctionConnectionFailException();
  if (!CanStillRun(stored)) throw UnknownSeatException("The stored match is older than any match lasts");
  // The router may have interrupted a room that is still connected. The server ends that connection for the new one, as
  // it does when the player's other device takes the seat, and that end would delete the stored match.
  ReleaseCurrentRoom();
  const auto room = CreateRoom(stored.ServerEndpoint);
  if (Endpoints::IsLocalHostGameServerEnabled())
    co_await room->Reconnect(stored.RoomId, stored.SessionId);
  else
    co_await room->ConnectWithReservation(stored.ReservationJson, stored.CityId, true);
  SetCurrentRoom(room);
  co_return room;
}

Task<bool> AuctionConnectionService::TryToReconnect() {
  if (Endpoints::IsReconnectDisabled()) co_return false;
  try {
    const auto room = co_await ReconnectToActiveRoom();
    if (room->GetAuctionStatus() < AuctionStatus::FINISHED) {
      PublishArena(room->CityId());
      co_return true;
    }
    room->LeaveRoom();
    DisposeCurrentRoom();
  } catch (const UnknownSeatException& error) {
    KvDebug::LogWarning(error.what(), "AuctionConnectionService", SourceTypes::Game);
    DisposeCurrentRoom();
  } catch (const std::exception& error) {
    KvDebug::LogError(error.what(), "AuctionConnectionService", SourceTypes::Game);
  }
  co_return false;
}

void AuctionConnectionService::SetCurrentRoom(std::shared_ptr<AuctionRoom> room) {
  // This ends the subscriptions to the previous room, whose end must not delete the new match.
  currentRoomFinish = room->OnAuctionFinish.Listen([this] { DisposeCurrentRoom(); });
  currentRoomDisconnect =
      room->OnRoomDisconnect.Listen([this] { currentRoom->KeepsSeat() ? ReleaseCurrentRoom() : DisposeCurrentRoom(); });
  currentRoom = std::move(room);
}

void AuctionConnectionService::DisposeCurrentRoom() {
  KvPlayerPrefs::DeleteValue(PlayerPrefsConstants::CURRENT_AUCTION);
  ReleaseCurrentRoom();
}

void AuctionConnectionService::ReleaseCurrentRoom() {
  currentRoomFinish.Cancel();
  currentRoomDisconnect.Cancel();
  currentRoom.reset();
}

}  // namespace Gavelon
