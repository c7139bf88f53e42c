/*
 * Connects one match with its players' channels. Commands and closed connections are passed to the
 * match, Step() runs its due events, and Publish() sends what has changed. published is the state
 * last sent: patches are made against it, so it must change only together with a broadcast. When
 * the match is finished, Settle() books the rewards, and the room stays open for a while before
 * End() closes it.
 */
#include "localservices/rooms/Room.h"

#include "engine/net/SharedState.h"
#include "localservices/Refusal.h"
#include "localservices/powers/Powers.h"

namespace LocalServices {
namespace {

std::string MessageFrame(const std::string& json) { return R"({"type":"message","message":)" + json + "}"; }
std::string PatchFrame(const std::string& patch) { return R"({"type":"patch","patch":)" + patch + "}"; }

// The rank is part of this frame, because a client that sees the rewards in the state leaves at once.
std::string JoinedFrame(const std::string& roomId, const std::string& sessionId, const AuctionState& state,
                        std::optional<int> newRank) {
  // The schema depends only on the type, so it is built once for all rooms.
  static const JsonDocument schema(DescribeSchema<AuctionState>());
  // A patch against an empty state holds the whole state.
  const JsonDocument whole(MakePatch(AuctionState{}, state));
  return JsonObject("type", "joined", "roomId", roomId, "sessionId", sessionId, "schema", schema.Root(), "state",
                    whole.Root(), "rank", newRank);
}

}  // namespace

void Room::Seat::Send(std::string frame) const {
  if (Connection) Connection->Send(std::move(frame));
}

// With any other code the client would try to rejoin.
void Room::Seat::Close() const {
  if (Connection) Connection->Close(CloseCodes::Normal);
}

Reservation Room::Reserve(Entrant entrant, std::string secret) {
  // Takes the user id before the entrant is moved into the match.
  Seat seat{entrant.UserId, secret};
  const std::string sessionId = match.Reserve(std::move(entrant));
  seats[sessionId] = std::move(seat);
  return {id, sessionId, std::move(secret)};
}

void Room::Release(const std::string& userId) {
  const auto seat = std::ranges::find_if(seats, [&](const auto& entry) { return entry.second.UserId == userId; });
  // Once the match has started, the seat can no longer be given up this way.
  if (seat == seats.end() || !match.IsWaiting()) return;
  match.Leave(seat->first);
  seat->second.Close();
  // Erased before Publish(), so the patch goes only to those who remain.
  seats.erase(seat);
  Publish();
}

bool Room::Accepts(const Reservation& reservation) const {
  const auto seat = seats.find(reservation.SessionId);
  return seat != seats.end() && seat->second.Secret == reservation.Secret;
}

void Room::Join(const std::string& sessionId, const std::shared_ptr<Channel>& channel) {
  Seat& seat = seats.at(sessionId);
  seat.Close();
  match.Join(sessionId);
  // Published before the new channel is attached: the others get a patch, while the newcomer gets
  // the whole state, which already contains it. Otherwise a patch would reach a client that has no
  // state yet.
  Publish();
  seat.Connection = channel;
  seat.Send(JoinedFrame(id, sessionId, published, seat.NewRank));
  Step(match.Now());
}

void Room::Receive(const Channel& channel, JsonNode command) {
  // A channel that has been replaced by a newer one matches no seat, so its late commands do
  // nothing.
  for (const auto& [sessionId, seat] : seats)
    if (seat.Connection.get() == &channel) Execute(sessionId, command);
  Publish();
  Step(match.Now());
}

// Unknown commands are ignored.
void Room::Execute(const std::string& sessionId, JsonNode command) {
  const std::string name = command["command"].Text();
  const JsonNode args = command["args"];
  if (name == "AUCTION_BID") match.Bid(sessionId);
  if (name == "AUCTION_LOT_READY") match.Ready(sessionId);
  if (name == "EMOJI") match.SendEmoji(sessionId, args["emoji"].Text());
  if (name == "POWER") match.UsePower({sessionId, args["powerId"].Text(), args["targetId"].Text()});
  if (name == "BUY_POWER" && host.IsForAdmins) BuyPower(sessionId, args["powerId"].Text());
}

// The pack is paid at once, whatever happens to the match.
void Room::BuyPower(const std::string& sessionId, const std::string& powerId) {
  const JsonNode power = Find(venue.Content["powers"], powerId);
  if (!power) return;
  try {
    host.Transact("a power in " + venue.Id, [&](const Transaction& transaction) {
      BuyPowerPack(transaction.Players.Get(seats.at(sessionId).UserId), power, transaction);
    });
  } catch (const Refusal&) {  // too few gems
    return;
  }
  // Reached only after the payment went through; a refusal returns before any use is added.
  match.AddPower(sessionId, powerId, power["amount"].Int());
}

void Room::Step(Time now) {
  NoticeClosedConnections();
  // Each event is published by itself, so clients also see the states in between when several are
  // due at once.
  while (match.Advance(now)) {
    Publish();
    if (match.AwaitsSettlement()) Settle();
  }
  // Drops the seats that the match has given up, so that both agree on who is here.
  std::erase_if(seats, [&](const auto& entry) { return !match.HasSeatFor(entry.first); });
  if (now >= endsAt) End();
}

void Room::End() {
  for (const auto& [sessionId, seat] : seats) seat.Close();
  seats.clear();
}

void Room::NoticeClosedConnections() {
  for (auto& [sessionId, seat] : seats) {
    if (!seat.Connection || seat.Connection->IsOpen()) continue;
    // The channel is taken out of the seat, so a closure is handled just once. A normal close
    // means leaving for good; after any other the seat is kept for a return.
    const bool consented = std::exchange(seat.Connection, nullptr)->CloseCode == CloseCodes::Normal;
    consented ? match.Leave(sessionId) : match.Disconnect(sessionId);
    Publish();
  }
}

// Messages follow the patch: a hint belongs to the lot that has just opened.
void Room::Publish() {
  // Nothing is sent when nothing has changed.
  if (published != match.State()) {
    const std::string frame = PatchFrame(MakePatch(published, match.State()));
    for (const auto& [sessionId, seat] : seats) seat.Send(frame);
    published = match.State();
  }
  // The messages are taken out of the match here, so a player without a connection misses them.
  for (const Message& message : match.TakeMessages())
    for (const auto& [sessionId, seat] : seats)
      if (message.To.empty() || message.To == sessionId) seat.Send(MessageFrame(message.Json));
}

void Room::Settle() {
  // Set before the booking, so the room also ends if that fails.
  endsAt = match.Now() + Figures::RoomLingers;
  const auto earnings = Book();
  if (earnings) {
    for (const auto& [sessionId, earned] : *earnings) match.ShowTrophies(sessionId, earned.Trophies);
    Publish();
    for (auto& [sessionId, seat] : seats) {
      // Skips seats that the match no longer has, as at() throws for an id without earnings. The
      // rank is kept in the seat for a player who rejoins later.
      if (match.HasSeatFor(sessionId)) seat.NewRank = earnings->at(sessionId).NewRank;
      if (seat.NewRank) seat.Send(MessageFrame(JsonObject("rank", *seat.NewRank)));
    }
  }
  // Comes last, after trophies and ranks are sent, because a client leaves as soon as it sees the
  // rewards in the state.
  match.EndSettlement(earnings.has_value());
  Publish();
}

// Settles all players or none. Returns their earnings by session id, or nothing after a failure.
std::optional<std::map<std::string, Earnings>> Room::Book() try {
  // When this trouble is taken, nothing is booked and the match ends with REWARDS_ERROR.
  if (host.Troubles.Take(RoomTrouble::FailRewards)) return std::nullopt;
  std::map<std::string, Earnings> earnings;
  // One transaction covers all results. An exception from any of them leaves through it to the
  // handler below, and the earnings collected so far are dropped.
  host.Transact("a match in " + venue.Id, [&](const Transaction& transaction) {
    for (const Result& result : match.Results())
      earnings[result.SessionId] = LocalServices::Settle(result, venue, transaction);
  });
  return earnings;
} catch (const std::exception& error) {
  host.LogFault("the rewards of room " + id, error.what());
  return std::nullopt;
}

}  // namespace LocalServices
