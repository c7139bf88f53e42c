#pragma once

#include "engine/core/Scenes.h"
#include "game/Gavelon.h"

namespace Gavelon {

void RegisterGachaScenes(Scenes& scenes);

}  // namespace Gavelon
