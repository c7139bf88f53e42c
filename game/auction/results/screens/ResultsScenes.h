#pragma once

#include "engine/core/Scenes.h"
#include "game/Gavelon.h"

namespace Gavelon {

void RegisterResultsScenes(Scenes& scenes);

}  // namespace Gavelon
