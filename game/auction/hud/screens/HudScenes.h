#pragma once

#include "engine/core/Scenes.h"
#include "game/Gavelon.h"

namespace Gavelon {

void RegisterHudScenes(Scenes& scenes);

}  // namespace Gavelon
