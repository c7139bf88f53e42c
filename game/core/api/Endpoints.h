#pragma once

#include <string>

#include "game/Gavelon.h"

namespace Gavelon {

// The addresses of the game's servers: scheme and host, without a slash at the end.
struct GameServers {
  static constexpr bool IsSystem = true;

  struct Environment {
    std::string GameServices;
    std::string RoomServer;  // with its port
  };
  Environment Production = {"https://games.corvane.example", "ws://rooms.corvane.example:2567"};
  Environment Development = {"https://games-dev.corvane.example", "ws://rooms-dev.corvane.example:2567"};
  std::string LegalPages = "https://www.lotreign.example";  // the publisher's site
};

// Uses one server, such as the local game services, for all HTTP calls, as the room server of both environments, and
// for the legal pages.
void ConnectTo(const std::string& server);

// The addresses that this build talks to: the build configuration chooses the environment.
class Endpoints {
 public:
  static std::string GetApiEndPoint();  // of the game services; paths follow it
  static std::string GetMatchMakingEndpoint();
  static std::string GetLobbyEndpoint();
  static std::string GetAuctionEndpoint() { return GetLobbyEndpoint(); }

  // Joining matches on a room server of one's own, without matchmaking, is for development.
  static constexpr bool IsLocalHostGameServerEnabled() { return false; }
  static constexpr bool IsReconnectDisabled() { return false; }
};

}  // namespace Gavelon
