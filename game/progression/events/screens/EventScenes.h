#pragma once

#include "engine/core/Scenes.h"
#include "game/Gavelon.h"

namespace Gavelon {

void RegisterEventScenes(Scenes& scenes);

}  // namespace Gavelon
