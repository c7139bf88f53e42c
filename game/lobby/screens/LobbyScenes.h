#pragma once

#include "engine/core/Scenes.h"
#include "game/Gavelon.h"

namespace Gavelon {

void RegisterLobbyScenes(Scenes& scenes);

}  // namespace Gavelon
