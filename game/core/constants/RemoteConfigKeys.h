#pragma once

#include "game/Gavelon.h"

namespace Gavelon {

struct RemoteConfigKeys {
  static constexpr char GameServerGroup[] = "GameServerGroup";
};

}  // namespace Gavelon
