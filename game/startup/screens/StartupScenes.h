#pragma once

#include "engine/core/Scenes.h"
#include "game/Gavelon.h"

namespace Gavelon {

void RegisterStartupScenes(Scenes& scenes);

}  // namespace Gavelon
