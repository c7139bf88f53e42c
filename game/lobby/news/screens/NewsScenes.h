#pragma once

#include "engine/core/Scenes.h"
#include "game/Gavelon.h"

namespace Gavelon {

void RegisterNewsScenes(Scenes& scenes);

}  // namespace Gavelon
