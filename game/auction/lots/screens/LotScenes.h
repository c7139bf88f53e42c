#pragma once

#include "engine/core/Scenes.h"
#include "game/Gavelon.h"

namespace Gavelon {

void RegisterLotScenes(Scenes& scenes);

}  // namespace Gavelon
