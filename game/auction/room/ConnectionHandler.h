#pragma once

#include <optional>
#include <stdexcept>
#include <string>

#include "engine/core/Task.h"
#include "engine/net/WebSocket.h"
#include "game/auction/room/AuctionState.h"

namespace Gavelon {

// The room server can't be reached, refuses the seat, doesn't respond within 10 seconds, or has another schema.
struct RoomJoinException : std::runtime_error {
  using std::runtime_error::runtime_error;
};

// The server has no such seat, because its match is long over.
struct UnknownSeatException : RoomJoinException {
  using RoomJoinException::RoomJoinException;
};

// A seat that the server has granted. The frames that follow the first state wait in the socket.
struct JoinedRoom {
  std::string Id;
  std::string SessionId;
  AuctionState FirstState;
  std::optional<int> NewRank;  // when the match is over, and has raised the player's rank
  WebSocket Socket;
};

// Joins the rooms of one room server; localservices/README.md describes the frames. A failed join throws a
// RoomJoinException, or a JsonError for a malformed reservation or state. Nothing is retried or logged.
class ConnectionHandler : public Owner {
 public:
  // Only stores the address, such as "ws://127.0.0.1:2567": each join opens a connection of its own.
  void ConnectToServer(std::string address) { endpoint = std::move(address); }
  const std::string& GetEndpoint() const { return endpoint; }

  // The same reservation opens its seat again after a lost connection.
  Task<JoinedRoom> ConsumeSeatReservation(std::string reservationJson);

  // For development: a seat without matchmaking, and the way back to it.
  Task<JoinedRoom> CreateOrJoinRoom(const std::string& roomName, const OrderedMap<std::string>& options);
  Task<JoinedRoom> Reconnect(const std::string& roomId, const std::string& sessionId);

 private:
  Task<JoinedRoom> Join(std::string request);

  std::string endpoint;
};

}  // namespace Gavelon
