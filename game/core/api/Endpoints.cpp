#include "game/core/api/Endpoints.h"

#include "engine/core/Runtime.h"
#include "framework/core/logging/BuildConfig.h"

namespace Gavelon {

static const GameServers::Environment& Current() {
  const auto& servers = System<GameServers>();
  return BuildConfig::Get().isServerDevEnvironment ? servers.Development : servers.Production;
}

std::string Endpoints::GetApiEndPoint() { return Current().GameServices + "/cratewyn/v1"; }
std::string Endpoints::GetMatchMakingEndpoint() { return Current().GameServices + "/gavelon-alpha-mm-api/v1"; }
std::string Endpoints::GetLobbyEndpoint() { return Current().RoomServer; }

}  // namespace Gavelon
