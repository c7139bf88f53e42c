/*
 * Turns a join request into a JoinedRoom over a fresh socket. The three public joins differ only
 * in the JSON they build; Join sends it, waits for one frame or the deadline, and hands the
 * response on to be checked. The checks run from the outside in: a live connection, a response,
 * its type, its schema, and only then the state.
 */
#include "game/auction/room/ConnectionHandler.h"

#include "engine/core/Waits.h"
#include "engine/net/SharedState.h"

namespace Gavelon {

namespace {

constexpr double JoinTimeout = 10;  // seconds
constexpr int UnknownSeat = 40400;

JsonDocument ReceiveJoinResponse(WebSocket& socket) {
  // Tested before Receive, so that a closed connection is reported with its own reason and not as
  // a missing response.
  if (const auto end = socket.End()) throw RoomJoinException("The room server can't be reached: " + end->Reason);
  const std::optional<std::string> text = socket.Receive();
  if (!text) throw RoomJoinException("The room server doesn't respond to the join");
  return JsonDocument(*text);
}

[[noreturn]] void ThrowRefusal(const JsonDocument& response) {
  const std::string text = "The room server refuses the join: " + response["message"].Text();
  // The more specific exception is still a RoomJoinException, so a caller that treats it
  // differently has to catch it first.
  if (response["code"].Int() == UnknownSeat) throw UnknownSeatException(text);
  throw RoomJoinException(text);
}

AuctionState ReadFirstState(const JsonDocument& response) {
  const std::string type = response["type"].Text();
  if (type == "error") ThrowRefusal(response);
  if (type != "joined") throw RoomJoinException("The room server's response to the join can't be read");
  // Has to come before ApplyPatch, which would otherwise read the state by a layout that the
  // server doesn't share.
  if (ToJson(response["schema"]) != DescribeSchema<AuctionState>())
    throw RoomJoinException("The room server's schema differs from the game's");
  AuctionState state;
  // The first state comes as a patch too, applied here to a default AuctionState.
  ApplyPatch(state, response["state"]);
  return state;
}

}  // namespace

Task<JoinedRoom> ConnectionHandler::ConsumeSeatReservation(std::string reservationJson) {
  const JsonDocument reservation(reservationJson);
  const JsonNode room = reservation["room"];
  co_return co_await Join(JsonObject("type", "join", "roomId", room["roomId"].RequireText(), "sessionId",
                                     reservation["sessionId"].RequireText(), "processId", room["processId"].Text()));
}

Task<JoinedRoom> ConnectionHandler::CreateOrJoinRoom(const std::string& roomName,
                                                     const OrderedMap<std::string>& options) {
  // Not a coroutine: the request is built before the call returns, so the referenced arguments
  // needn't outlive it.
  return Join(JsonObject("type", "joinOrCreate", "name", roomName, "options", options));
}

Task<JoinedRoom> ConnectionHandler::Reconnect(const std::string& roomId, const std::string& sessionId) {
  return Join(JsonObject("type", "reconnect", "roomId", roomId, "sessionId", sessionId));
}

Task<JoinedRoom> ConnectionHandler::Join(std::string request) {
  WebSocket socket = System<IWebSockets>().Open(endpoint + "/rooms");
  socket.Send(std::move(request));
  const double deadline = System<Clock>().RealTime() + JoinTimeout;
  co_await Until([&] { return socket.IsReadable() || System<Clock>().RealTime() >= deadline; });
  const JsonDocument response = ReceiveJoinResponse(socket);
  AuctionState state = ReadFirstState(response);
  // The socket moves into the result, so the connection outlives this coroutine and the room reads
  // its later frames from it.
  co_return JoinedRoom{response["roomId"].RequireText(), response["sessionId"].RequireText(), std::move(state),
                       FromJson<std::optional<int>>(response["rank"]), std::move(socket)};
}

}  // namespace Gavelon
