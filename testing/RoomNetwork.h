#pragma once

#include <list>

#include "engine/core/Event.h"
#include "engine/net/WebSocket.h"
#include "localservices/Services.h"

namespace Testing {

// Provides the WebSockets of one run of the game: whatever their address, they lead to the room server of the local
// services. In every frame it advances the matches' clock and steps the services.
class RoomNetwork {
 public:
  RoomNetwork(LocalServices::Services& itsServices, double& matchClock);

 private:
  struct Link {
    Engine::WebSocket Game;
    LocalServices::Connection Server;
  };

  void Step();

  LocalServices::Services& services;
  double& clock;
  std::list<Link> links;
  Engine::Subscription polling;
};

}  // namespace Testing
