#pragma once

#include "engine/core/Scenes.h"
#include "game/Gavelon.h"

namespace Gavelon {

void RegisterOnboardingScenes(Scenes& scenes);

}  // namespace Gavelon
