/*
 * Supplies the addresses for the game's server calls from the GameServers object. The build
 * configuration picks the environment anew on each call, and ConnectTo() overwrites both
 * environments, so its server is used in either.
 */
#include "game/core/api/Endpoints.h"

#include "engine/core/Runtime.h"
#include "engine/data/Text.h"
#include "framework/core/logging/BuildConfig.h"
#include "framework/core/logging/LogConfig.h"
#include "framework/core/utils/Utils.h"
#include "framework/core/web/WebRequests.h"
#include "vendors/backend/BackendAddress.h"

namespace Gavelon {

// Paths are appended directly, so `server` must not end in a slash.
void ConnectTo(const std::string& server) {
  System<KvServerAddresses>() = {.Production = server, .Development = server};
  System<Vendors::BackendAddress>().Url = server;
  System<InternetProbe>().Address = server + "/remote-values";
  LogConfig::Instance().LogIntakeBaseURL = server + "/v1/input/";
  auto& games = System<GameServers>();
  games.Production.GameServices = games.Development.GameServices = server;
  games.LegalPages = server + "/pages";
  games.Production.RoomServer = games.Development.RoomServer = Replace(server, "http://", "ws://");
}

static const GameServers::Environment& Current() {
  const auto& servers = System<GameServers>();
  return BuildConfig::Get().isServerDevEnvironment ? servers.Development : servers.Production;
}

std::string Endpoints::GetApiEndPoint() { return Current().GameServices + "/cratewyn/v1"; }
std::string Endpoints::GetMatchMakingEndpoint() { return Current().GameServices + "/gavelon-alpha-mm-api/v1"; }
std::string Endpoints::GetLobbyEndpoint() { return Current().RoomServer; }

}  // namespace Gavelon
