/*
 * Answers the request by which a client gets a seat in a match. RequestRoom() reads the character,
 * two powers and the city from the query, reserves through call.Rooms, and returns the reservation
 * with the host and port to connect to. The secret made for the seat goes out as processId;
 * Room::Accepts() compares it with the one stored.
 */
#include "localservices/Features.h"
#include "localservices/rooms/Rooms.h"

namespace LocalServices {
namespace {

struct RoomListing {
  int clients = 0;
  int maxClients = Figures::Seats;
  std::string name{RoomName};
  std::string roomId;
  std::string processId;  // the seat's secret
};
// Reflection sees only the members listed here, so a new field must be added to the list as well.
BOOST_DESCRIBE_STRUCT(RoomListing, (), (clients, maxClients, name, roomId, processId))

struct SeatReservation {
  RoomListing room;
  std::string sessionId;
  int code = 0;
  std::string error;
};
BOOST_DESCRIBE_STRUCT(SeatReservation, (), (room, sessionId, code, error))

struct Host {
  std::string ip = "127.0.0.1";
  int port = 0;
};
BOOST_DESCRIBE_STRUCT(Host, (), (ip, port))

// A repetition replaces the reservation, unless its match has started.
std::string RequestRoom(const Call& call) {
  const Player& player = call.Players.Get(call.RequireUser(GameProject).id);
  const Loadout loadout{call.QueryValue("character"), {call.QueryValue("power0"), call.QueryValue("power1")}};
  const auto [roomId, sessionId, secret] =
      call.Rooms.Reserve(player, loadout, call.QueryValue("city"), UnguessableText(24), call);
  // Counted after Reserve(), so the number includes the seat just taken.
  const RoomListing room{.clients = call.Rooms.TakenSeats(roomId), .roomId = roomId, .processId = secret};
  return JsonObject("reservation", SeatReservation{.room = room, .sessionId = sessionId}, "host",
                    Host{.port = call.Rooms.Port});
}

}  // namespace

std::vector<Route> MatchmakingRoutes() {
  const std::string path = "/gavelon-alpha-mm-api/v1/actions/request-room";
  return {{"GET", path, RequestRoom, {.Path = path + "?character=char1&city=City01&power0=stop&power1="}}};
}

}  // namespace LocalServices
