#pragma once

#include "engine/core/Scenes.h"
#include "game/Gavelon.h"

namespace Gavelon {

void RegisterMilestoneScenes(Scenes& scenes);

}  // namespace Gavelon
