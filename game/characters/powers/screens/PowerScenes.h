#pragma once

#include "engine/core/Scenes.h"
#include "game/Gavelon.h"

namespace Gavelon {

void RegisterPowerScenes(Scenes& scenes);

}  // namespace Gavelon
