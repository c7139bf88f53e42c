#include "localservices/rooms/Rooms.h"

#include <algorithm>

#include "engine/data/Record.h"
#include "localservices/Refusal.h"

namespace LocalServices {

static void Refuse(Channel& channel, const Refusal& refusal) {
  channel.Send(JsonObject("type", "error", "code", refusal.Code, "message", refusal.what()));
  channel.Close(CloseCodes::Refused);
}

Rooms::~Rooms() {
  for (const Client& client : clients) client.Channel->Close(CloseCodes::Cut);
}

Room* Rooms::FindRoom(const std::string& id) {
  const auto found = std::ranges::find(rooms, id, &Room::Id);
  return found == rooms.end() ? nullptr : &*found;
}

void Rooms::Guard(Room& room, const auto& work) try { work(); } catch (const std::exception& error) {
  host.LogFault("room " + room.Id(), error.what());
  room.End();
}

Reservation Rooms::Reserve(const Player& player, const Loadout& loadout, const std::string& venueId, std::string secret,
                           const Transaction& transaction) {
  Venue venue(transaction.Content, venueId);
  Entrant entrant = Admit(player, loadout, venue, transaction.Now);
  for (Room& room : rooms) room.Release(player.id);
  auto room = std::ranges::find_if(rooms, [&](const Room& waiting) { return waiting.HasFreeSeatAt(venue); });
  if (room == rooms.end()) {
    room = rooms.emplace(room, transaction.Random.Characters(9), std::move(venue), Random(seeds.NewSeed()), now, host);
  }
  return room->Reserve(std::move(entrant), std::move(secret));
}

Connection Rooms::Connect(Time time) {
  clients.push_back({std::make_shared<Channel>(), time + Figures::JoinTimeout});
  return Connection(clients.back().Channel);
}

// The rooms catch up first, so that a frame acts at the present time.
void Rooms::Step(Time time) {
  now = time;
  CloseTroubledConnections();
  for (Room& room : rooms) Guard(room, [&] { room.Step(now); });
  for (Client& client : clients) Read(client);
  std::erase_if(rooms, [](const Room& room) { return room.IsOver(); });
  std::erase_if(clients, [](const Client& client) { return !client.Channel->IsOpen(); });
}

void Rooms::CloseTroubledConnections() {
  const auto isOpen = [](const Client& client) { return client.Channel->IsOpen(); };
  const bool cut = std::ranges::any_of(clients, isOpen) && host.Troubles.Take(RoomTrouble::Cut);
  for (Client& client : clients) {
    if (cut) client.Channel->Close(CloseCodes::Cut);
    if (Floods(client) || FallsBehind(client)) client.Channel->Close(CloseCodes::Misbehaved);
  }
}

// Counts the frames that wait to be read.
bool Rooms::Floods(Client& client) const {
  if (now - client.Second >= std::chrono::seconds(1)) {
    client.Second = now;
    client.FramesThisSecond = 0;
  }
  client.FramesThisSecond += static_cast<int>(client.Channel->ToServer.size());
  return client.FramesThisSecond > Figures::MaxFramesPerSecond;
}

bool Rooms::FallsBehind(Client& client) const {
  const bool hasBacklog = client.Channel->ToClient.size() > Figures::MaxUnreadFrames;
  client.ReadDeadline = hasBacklog ? std::min(client.ReadDeadline, now + Figures::ReadTimeout) : Never;
  return now >= client.ReadDeadline;
}

// A broken frame from a client who has a seat is skipped.
void Rooms::Read(Client& client) {
  Channel& channel = *client.Channel;
  for (const std::string& text : std::exchange(channel.ToServer, {})) {
    if (!channel.IsOpen()) return;
    const JsonDocument frame(text, {.Bytes = MaxClientFrame, .Depth = 8});
    if (client.RoomId.empty())
      Join(client, frame.Root());
    else if (Room* room = FindRoom(client.RoomId); room && frame["type"].Text() == "message")
      Guard(*room, [&] { room->Receive(channel, frame["message"]); });
  }
  if (client.RoomId.empty() && now >= client.JoinDeadline)
    Refuse(channel, Refusal(40800, "No seat was asked for in time"));
}

void Rooms::Join(Client& client, JsonNode request) try {
  if (host.Troubles.Take(RoomTrouble::RefuseJoin)) throw Refusal(50300, "The room takes nobody at the moment");
  const Reservation reservation = ReservationOf(request);
  Room* room = FindRoom(reservation.RoomId);
  if (!room || !room->Accepts(reservation)) throw Refusal(40400, "There is no such seat");
  client.RoomId = room->Id();
  Guard(*room, [&] { room->Join(reservation.SessionId, client.Channel); });
  if (room->IsOver()) Refuse(*client.Channel, Refusal(50000, "The room failed"));
} catch (const Refusal& refusal) {
  Refuse(*client.Channel, refusal);
} catch (const std::exception& error) {
  host.LogFault("a join", error.what());
  Refuse(*client.Channel, Refusal(50000, "The services failed"));
}

// A seat of the development join has no secret, so the ids alone open it, and no other seat.
Reservation Rooms::ReservationOf(JsonNode request) {
  const std::string type = request["type"].Text();
  if (type == "join") return {request["roomId"].Text(), request["sessionId"].Text(), request["processId"].Text()};
  if (type == "reconnect") return {request["roomId"].Text(), request["sessionId"].Text(), ""};
  if (type == "joinOrCreate" && request["name"].Text() == RoomName) return ReserveForDevelopment(request["options"]);
  throw Refusal(40000, "The first frame must ask for a seat");
}

Reservation Rooms::ReserveForDevelopment(JsonNode options) {
  Reservation reservation;
  host.Transact("a development join", [&](const Transaction& all) {
    const auto user = all.Accounts.FindByToken(TokenKind::Id, options["userToken"].Text(), GameProject, all.Now);
    if (!user || user->id != options["userId"].Text()) throw Refusal(40100, "The ID token is wrong or expired");
    const Loadout loadout{options["character"].Text(), {options["power0"].Text(), options["power1"].Text()}};
    reservation = Reserve(all.Players.Get(user->id), loadout, options["city"].Text(), "", all);
  });
  return reservation;
}

}  // namespace LocalServices
