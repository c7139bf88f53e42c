#pragma once

#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>

#include "localservices/Trouble.h"
#include "localservices/rooms/Connection.h"
#include "localservices/rooms/Match.h"

namespace LocalServices {

// What rooms need of the services around them.
struct RoomHost {
  LocalServices::Troubles& Troubles;
  std::function<void(std::string_view reason, const std::function<void(const Transaction&)>& work)> Transact;
  std::function<void(std::string_view action, std::string_view fault)> LogFault;
  bool IsForAdmins = false;  // see Settings::Admin
};

// Opens one seat. Rivals know the two ids, but not the secret.
struct Reservation {
  std::string RoomId;
  std::string SessionId;
  std::string Secret;  // empty for a seat of the development join
};

// A match and the connections of its players. It turns their frames into commands, sends them a patch after every
// event, and settles the match when it has finished.
class Room {
 public:
  Room(std::string roomId, Venue place, const Random& random, Time now, const RoomHost& services)
      : id(std::move(roomId)), venue(std::move(place)), match(venue, random, now), host(services) {}

  const std::string& Id() const { return id; }
  int TakenSeats() const { return match.TakenSeats(); }
  bool HasFreeSeatAt(const Venue& wanted) const { return !IsOver() && venue.Id == wanted.Id && match.TakesNewcomers(); }
  // True when nobody has a seat any more.
  bool IsOver() const { return seats.empty(); }

  Reservation Reserve(Entrant entrant, std::string secret);
  // Frees the user's seat, unless the match has started.
  void Release(const std::string& userId);
  bool Accepts(const Reservation& reservation) const;
  // Gives the seat to this connection, and closes the one that had it.
  void Join(const std::string& sessionId, const std::shared_ptr<Channel>& channel);
  void Receive(const Channel& channel, JsonNode command);

  void Step(Time now);
  // Closes all connections and forgets all seats.
  void End();

 private:
  struct Seat {
    std::string UserId;
    std::string Secret;
    std::shared_ptr<Channel> Connection = {};
    std::optional<int> NewRank = {};

    void Send(std::string frame) const;
    void Close() const;
  };

  void NoticeClosedConnections();
  void Execute(const std::string& sessionId, JsonNode command);
  void BuyPower(const std::string& sessionId, const std::string& powerId);
  void Publish();
  void Settle();
  std::optional<std::map<std::string, Earnings>> Book();

  std::string id;
  Venue venue;
  Match match;
  const RoomHost& host;
  std::map<std::string, Seat> seats;  // by session id
  AuctionState published;             // what the connected clients have
  Time endsAt = Never;
};

}  // namespace LocalServices
