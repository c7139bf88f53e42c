#pragma once

#include <list>
#include <memory>
#include <string>
#include <vector>

#include "localservices/rooms/Room.h"

namespace LocalServices {

inline constexpr std::string_view RoomName = "gavelon";

// The room server: all rooms and all connections. It finds a room for a player, lets connections join their seats, and
// closes those that misbehave. A fault in a room is logged, and ends only that room.
class Rooms {
 public:
  explicit Rooms(RoomHost services) : host(std::move(services)) {}
  Rooms(const Rooms&) = delete;  // the rooms refer to the host
  ~Rooms();

  // Holds a seat in a room that waits at the venue, or in a new one, and frees the player's seat in any other room
  // that still waits. Refuses as Admit() does.
  Reservation Reserve(const Player& player, const Loadout& loadout, const std::string& venueId, std::string secret,
                      const Transaction& transaction);
  int TakenSeats(const std::string& roomId) { return FindRoom(roomId)->TakenSeats(); }

  Connection Connect(Time time);
  void Step(Time time);

  // Makes the matches repeatable.
  void Seed(std::uint64_t seed) { seeds = Random(seed); }

  int Port = 2567;  // the one that matchmaking names

 private:
  struct Client {
    std::shared_ptr<LocalServices::Channel> Channel;
    Time JoinDeadline;
    Time ReadDeadline = Never;
    std::string RoomId = {};  // empty until it has joined
    Time Second = {};         // when the count of frames began
    int FramesThisSecond = 0;
  };

  Room* FindRoom(const std::string& id);
  void Guard(Room& room, const auto& work);
  void CloseTroubledConnections();
  bool Floods(Client& client) const;
  bool FallsBehind(Client& client) const;
  void Read(Client& client);
  void Join(Client& client, JsonNode request);
  Reservation ReservationOf(JsonNode request);
  Reservation ReserveForDevelopment(JsonNode options);

  RoomHost host;
  Random seeds;   // only for the rooms: a draw that players see must give away nothing of the lots
  Time now = {};  // of the last step
  std::list<Room> rooms;
  std::vector<Client> clients;
};

}  // namespace LocalServices
