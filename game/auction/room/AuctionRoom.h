#pragma once

#include <memory>
#include <optional>

#include "engine/data/Json.h"
#include "game/auction/room/AuctionRoomBase.h"
#include "game/auction/room/ConnectionHandler.h"

namespace Gavelon {

// A match on the room server. AuctionConnectionService creates one for each match.
//
// - A lost connection is rejoined in place, with five attempts, which begin anew once a connection has lasted for some
//   seconds. The room then announces what it has missed, and repeats only OnAuctionStartedSignal. A broken patch counts
//   as a lost connection.
// - OnRoomDisconnect is raised when the last attempt has failed, or when the server closes for good before the rewards.
// - Destroying a room that wasn't left drops its connection, and the server keeps the seat.
class AuctionRoom final : public AuctionRoomBase, public std::enable_shared_from_this<AuctionRoom> {
 public:
  explicit AuctionRoom(std::unique_ptr<ConnectionHandler> handler);

  bool Reconnected() const override { return reconnected; }
  std::string CityId() const override { return connectionData ? connectionData->CityId : ""; }
  std::optional<AuctionConnectionData> ConnectionData() const override { return connectionData; }

  Task<AuctionConnectionData> ConnectWithReservation(std::string reservationJson, std::string cityId,
                                                     bool isReconnect) override;
  Task<AuctionConnectionData> Connect(std::string cityId, std::string power0, std::string power1) override;
  Task<> Reconnect(std::string roomId, std::string sessionId) override;
  void LeaveRoom() override;
  // Whether the server keeps the seat after OnRoomDisconnect. It doesn't when it has closed the connection itself: the
  // match has ended, or the player plays it on another device.
  bool KeepsSeat() const { return keepsSeat; }

  void SendBid() override;
  void SendLotReady() override;
  void SendEmoji(const std::string& emojiId) override;
  void SendPower(const std::string& powerId) override;
  void SendPower(const std::string& powerId, const std::string& targetId) override;
  void ReloadPowerAmount(const std::string& powerId) override;

  std::string GetRoomId() const override { return currentRoomId; }
  std::string GetSessionId() const override { return currentSessionId; }
  bool RankedUp() const override { return newRank.has_value(); }
  int GetNewRank() const override { return newRank.value_or(0); }

 private:
  void Enter(JoinedRoom room);
  void Send(std::string_view command, const OrderedMap<std::string>& args = {});

  void Poll();
  void OnFrame(const JsonDocument& frame);
  void OnPatch(JsonNode patch);
  void OnMessage(JsonNode json);
  void OnClosed(int code);

  Task<> Rejoin();
  Task<> PauseAfterFailure();
  Task<std::optional<JoinedRoom>> TryRejoin();

  std::unique_ptr<ConnectionHandler> connectionHandler;
  std::optional<WebSocket> socket;  // while connected
  std::string currentRoomId;
  std::string currentSessionId;
  std::optional<AuctionConnectionData> connectionData;
  std::optional<int> newRank;
  int failedRejoins = 0;     // since the last connection that has lasted
  double rejoinedAt = -1e9;  // Clock::RealTime
  bool reconnected = false;
  bool hasLeft = false;
  bool keepsSeat = true;
};

}  // namespace Gavelon
