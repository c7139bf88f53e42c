#pragma once

#include "engine/core/Scenes.h"
#include "game/Gavelon.h"

namespace Gavelon {

void RegisterLeagueScenes(Scenes& scenes);

}  // namespace Gavelon
