/*
 * Joins an auction room over a real WebSocket connection to a server on this machine, then
 * measures frames in which no message arrives. A seat is reserved through the services first, and
 * the room connects with that reservation.
 */
#include <exception>

#include "bench/Report.h"
#include "engine/core/Console.h"
#include "engine/data/Format.h"
#include "engine/net/BeastWebSockets.h"
#include "framework/core/signals/GameServices.h"
#include "framework/core/signals/SignalBoard.h"
#include "game/auction/room/AuctionRoom.h"
#include "localservices/Loopback.h"
#include "localservices/TestPlayer.h"

using namespace Gavelon;

// Asks for a seat as a test player and returns the reservation alone, written back to JSON text.
static std::string ReserveSeat(LocalServices::Services& services) {
  const LocalServices::TestPlayer player(services);
  const JsonDocument seat(
      services
          .Handle({.Url = "/gavelon-alpha-mm-api/v1/actions/request-room?character=char1&city=City01",
                   .Headers = {{"X-Corvane-Game-User-Id-Token", player.Token}}})
          .Body);
  return ToJson(seat["reservation"]);
}

// A room on a real connection. The server's clock stands still, so it sends nothing after the join.
void MeasureRoom(Report& report) {
  LocalServices::Loopback server({.SteadySeconds = [] { return 0.0; }});
  std::string reservation;
  server.Run([&](LocalServices::Services& services) { reservation = ReserveSeat(services); });

  Runtime runtime;
  runtime.Get<Console>().quiet = true;
  runtime.Provide<IWebSockets, BeastWebSockets>();
  GameServices::RegisterService<SignalDispatcher>(std::make_unique<SignalDispatcher>());
  GameServices::RegisterService<SignalBoard>(std::make_unique<SignalBoard>());
  auto handler = std::make_unique<ConnectionHandler>();
  handler->ConnectToServer(Format("ws://127.0.0.1:{0}", server.Port()));
  AuctionRoom room(std::move(handler));
  const auto join = room.ConnectWithReservation(reservation, "City01", false);
  // Passes no game time. The loop below calls it until the join ends, and both measurements reuse
  // it.
  const auto frame = [&] { runtime.Frame(0); };
  while (join.IsRunning()) frame();
  // A failed join ends the loop as well. Rethrowing keeps the frames of a room that was never
  // joined from being measured.
  if (join.Failure()) std::rethrow_exception(join.Failure());

  report.Time("frame in which nothing arrives in a room", 5, frame);
  report.AllocatesNothing("frame in which nothing arrives in a room", frame);
}
