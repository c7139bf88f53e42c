#pragma once

#include "engine/core/Scenes.h"
#include "game/Gavelon.h"

namespace Gavelon {

void RegisterPawnShopScenes(Scenes& scenes);

}  // namespace Gavelon
