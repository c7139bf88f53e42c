/*
 * Carries frames between the game's WebSockets and the local room server, once per poll of the
 * loop. What the game has sent goes in before the services step, and what they answer goes out
 * after it, so an answer can arrive in the same poll.
 */
#include "testing/RoomNetwork.h"

#include "engine/core/Clock.h"
#include "engine/core/Loop.h"
#include "engine/core/Runtime.h"
#include "engine/net/InProcessWebSockets.h"

namespace Testing {

using namespace Engine;

RoomNetwork::RoomNetwork(LocalServices::Services& itsServices, double& matchClock)
    : services(itsServices), clock(matchClock) {
  Runtime::Current().Provide<IWebSockets, InProcessWebSockets>(
      [this](const WebSocketAddress&, WebSocket socket) { links.emplace_back(std::move(socket), services.Connect()); });
  polling = System<Loop>().Polling.Listen([this] { Step(); });
}

void RoomNetwork::Step() {
  for (auto& [game, server] : links) {
    while (std::optional<std::string> frame = game.Receive()) server.Send(std::move(*frame));
    if (const auto end = game.End()) server.Close(end->Code);
  }
  clock += System<Clock>().RealDelta();
  services.Step();
  for (auto& [game, server] : links) {
    for (std::string& frame : server.TakeFrames()) game.Send(std::move(frame));
    if (const auto code = server.CloseCode()) game.Close(*code);
  }
  // Comes last, so that the final frames and the close code reach the game before the link is
  // dropped.
  links.remove_if([](const Link& link) { return link.Server.CloseCode().has_value(); });
}

}  // namespace Testing
