#pragma once

#include "engine/core/Scenes.h"
#include "game/Gavelon.h"

namespace Gavelon {

void RegisterCityScenes(Scenes& scenes);

}  // namespace Gavelon
