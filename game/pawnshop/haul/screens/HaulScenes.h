#pragma once

#include "engine/core/Scenes.h"
#include "game/Gavelon.h"

namespace Gavelon {

void RegisterHaulScenes(Scenes& scenes);

}  // namespace Gavelon
