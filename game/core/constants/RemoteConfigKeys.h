#pragma once

#include "game/Gavelon.h"

namespace Gavelon {

struct RemoteConfigKeys {
  static constexpr char GameServerGroup[] = "GameServerGroup";
  static constexpr char LobbyHCAd[] = "LobbyHCAdRemoteConfig";
};

}  // namespace Gavelon
