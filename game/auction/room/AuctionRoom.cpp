#include "game/auction/room/AuctionRoom.h"

#include "engine/core/Console.h"
#include "engine/core/Waits.h"
#include "engine/net/SharedState.h"
#include "framework/core/app/KvApp.h"
#include "framework/core/signals/GameServices.h"
#include "framework/core/signals/SignalBoard.h"
#include "framework/services/identity/IAuthProvider.h"
#include "game/auction/room/AuctionSignals.h"
#include "game/characters/roster/CharacterModel.h"
#include "game/core/api/RequestSignals.h"
#include "game/core/api/ServerClock.h"

namespace Gavelon {

namespace {

constexpr char RoomName[] = "gavelon";
constexpr int RejoinAttempts = 5;
constexpr double RejoinPauseStep = 0.5;  // seconds; the pause grows by this much after each failure
constexpr double SecondsOfALastingConnection = 5;

struct HighlightEntry {
  std::optional<std::string> itemId;
};
BOOST_DESCRIBE_STRUCT(HighlightEntry, (), (itemId))

// A message may have any combination of these.
struct RoomMessage {
  std::optional<int> rank;
  std::vector<HighlightEntry> highlight;
  std::optional<std::vector<XRayItem>> xray;
  std::optional<std::string> emoji;
  std::string client;  // who has sent the emoji
};
BOOST_DESCRIBE_STRUCT(RoomMessage, (), (rank, highlight, xray, emoji, client))

SignalDispatcher& Dispatcher() { return GameServices::GetService<SignalDispatcher>(); }

void AnnounceHighlight(const std::vector<HighlightEntry>& entries) {
  OnLotEffectSignal effect;
  for (const HighlightEntry& entry : entries)
    if (entry.itemId) effect.highlight.push_back(*entry.itemId);
  if (!effect.highlight.empty()) Dispatcher().Dispatch(effect);
}

void AnnounceXRay(const std::vector<XRayItem>& items, const std::string& playerId) {
  if (!items.empty()) Dispatcher().Dispatch(OnLotEffectSignal{.xray = items});
  GameServices::GetService<SignalBoard>().Publish(OnPlayerPassiveSkillSignal{playerId, "xray"});
}

}  // namespace

AuctionRoom::AuctionRoom(std::unique_ptr<ConnectionHandler> handler) : connectionHandler(std::move(handler)) {
  System<Loop>().Polling.Listen(*this, [this] { Poll(); });
}

// ---- joining and leaving ----

Task<AuctionConnectionData> AuctionRoom::ConnectWithReservation(std::string reservationJson, std::string cityId,
                                                                bool isReconnect) {
  JoinedRoom room = co_await connectionHandler->ConsumeSeatReservation(reservationJson);
  LogInfo("Room id: " + room.Id);
  const AuctionConnectionData data = {.ServerEndpoint = connectionHandler->GetEndpoint(),
                                      .ReservationJson = std::move(reservationJson),
                                      .StartTime = System<ServerClock>().UtcNow(),
                                      .CityId = std::move(cityId)};
  connectionData = data;
  reconnected = isReconnect;
  Enter(std::move(room));
  co_return data;
}

Task<AuctionConnectionData> AuctionRoom::Connect(std::string cityId, std::string power0, std::string power1) {
  const KvAuthResult user = co_await KvApp::Auth().GetGameIdToken(Providers::Backend);
  if (!user.Success) throw RoomJoinException("There is no ID token for the join: " + user.Message);
  const OrderedMap<std::string> options = {
      {"userToken", user.Token}, {"userId", KvApp::Auth().GetGameUserId()},
      {"city", cityId},          {"character", GameServices::GetService<CharacterModel>().GetSelectedCharacter()},
      {"power0", power0},        {"power1", power1}};
  JoinedRoom room = co_await connectionHandler->CreateOrJoinRoom(RoomName, options);
  const AuctionConnectionData data = {.RoomId = room.Id,
                                      .SessionId = room.SessionId,
                                      .ServerEndpoint = connectionHandler->GetEndpoint(),
                                      .StartTime = System<ServerClock>().UtcNow(),
                                      .CityId = std::move(cityId)};
  connectionData = data;
  Enter(std::move(room));
  co_return data;
}

Task<> AuctionRoom::Reconnect(std::string roomId, std::string sessionId) {
  JoinedRoom room = co_await connectionHandler->Reconnect(roomId, sessionId);
  reconnected = true;
  Enter(std::move(room));
}

void AuctionRoom::Enter(JoinedRoom room) {
  if (hasLeft) return room.Socket.Close();         // the player left while this join was under way
  const auto keepAlive = weak_from_this().lock();  // a listener may release the room
  socket.emplace(std::move(room.Socket));
  currentRoomId = std::move(room.Id);
  currentSessionId = std::move(room.SessionId);
  state = std::move(room.FirstState);
  newRank = room.NewRank;
  AnnounceChanges({.RepeatsStart = true});
}

void AuctionRoom::LeaveRoom() {
  hasLeft = true;
  if (socket) socket->Close();
  socket.reset();
}

// ---- commands ----

void AuctionRoom::SendBid() { Send("AUCTION_BID"); }
void AuctionRoom::SendLotReady() { Send("AUCTION_LOT_READY"); }
void AuctionRoom::SendEmoji(const std::string& emojiId) { Send("EMOJI", {{"emoji", emojiId}}); }
void AuctionRoom::SendPower(const std::string& powerId) { Send("POWER", {{"powerId", powerId}}); }
void AuctionRoom::SendPower(const std::string& powerId, const std::string& targetId) {
  Send("POWER", {{"powerId", powerId}, {"targetId", targetId}});
}
void AuctionRoom::ReloadPowerAmount(const std::string& powerId) { Send("BUY_POWER", {{"powerId", powerId}}); }

void AuctionRoom::Send(std::string_view command, const OrderedMap<std::string>& args) {
  const std::string message = args.empty() ? JsonObject("command", command, "commandIndex", 0)
                                           : JsonObject("command", command, "commandIndex", 0, "args", args);
  if (socket) socket->Send(R"({"type":"message","message":)" + message + "}");
}

// ---- frames from the server ----

void AuctionRoom::Poll() {
  const auto keepAlive = weak_from_this().lock();  // a listener may release the room, or leave it
  while (socket && socket->IsReadable()) {
    if (const std::optional<std::string> text = socket->Receive())
      OnFrame(JsonDocument(*text));
    else
      OnClosed(socket->End()->Code);
  }
}

// A frame that can't be read may have been a patch. Only a rejoin makes the state reliable again.
void AuctionRoom::OnFrame(const JsonDocument& frame) try {
  const std::string type = frame["type"].RequireText();
  if (type == "patch")
    OnPatch(frame["patch"]);
  else if (type == "message")
    OnMessage(frame["message"]);
  else
    LogWarning("The room server has sent a frame of an unknown type");
} catch (const JsonError& error) {
  LogError(std::string("The room server has sent a broken patch: ") + error.what());
  OnClosed(AbnormalClosure);
}

void AuctionRoom::OnPatch(JsonNode patch) {
  ApplyPatch(state, patch);
  for (const JsonMember field : patch.Members()) LogInfo(field.Name);
  AnnounceChanges({});
}

void AuctionRoom::OnMessage(JsonNode json) try {
  LogInfo(ToJson(json));
  const auto message = FromJson<RoomMessage>(json);
  if (message.rank) newRank = message.rank;
  AnnounceHighlight(message.highlight);
  if (message.xray) AnnounceXRay(*message.xray, currentSessionId);
  if (message.emoji) Dispatcher().Dispatch(OnArriveEmojiSignal{message.client, *message.emoji});
} catch (const JsonError& error) {
  LogError(std::string("The room server has sent a broken message: ") + error.what());
}

// ---- a lost connection ----

void AuctionRoom::OnClosed(int code) {
  socket.reset();
  keepsSeat = code != NormalClosure;
  if (keepsSeat)
    Rejoin();
  else if (GetAuctionStatus() < AuctionStatus::REWARDS)
    OnRoomDisconnect();
}

// A connection that breaks right after its rejoin counts as a failed attempt.
Task<> AuctionRoom::Rejoin() {
  Dispatcher().Dispatch<TryingToReconnectSignal>();
  const bool hasLasted = System<Clock>().RealTime() - rejoinedAt >= SecondsOfALastingConnection;
  if (hasLasted)
    failedRejoins = 0;
  else
    co_await PauseAfterFailure();
  while (failedRejoins < RejoinAttempts && !hasLeft) {
    if (std::optional<JoinedRoom> room = co_await TryRejoin()) {
      rejoinedAt = System<Clock>().RealTime();
      Dispatcher().Dispatch(ReconnectionFinishedSignal{.status = true});
      co_return Enter(std::move(*room));
    }
    co_await PauseAfterFailure();
  }
  const auto keepAlive = weak_from_this().lock();  // a listener may release the room
  Dispatcher().Dispatch(ReconnectionFinishedSignal{});
  if (!hasLeft) OnRoomDisconnect();
}

Task<> AuctionRoom::PauseAfterFailure() { co_await RealSeconds(++failedRejoins * RejoinPauseStep); }

Task<std::optional<JoinedRoom>> AuctionRoom::TryRejoin() {
  LogInfo("Trying to reconnect");
  const std::string reservation = connectionData ? connectionData->ReservationJson : "";
  const Task<JoinedRoom> join = reservation.empty() ? connectionHandler->Reconnect(currentRoomId, currentSessionId)
                                                    : connectionHandler->ConsumeSeatReservation(reservation);
  try {
    co_return co_await join;
  } catch (const std::exception& error) {
    LogError(error.what());
    co_return std::nullopt;
  }
}

}  // namespace Gavelon
