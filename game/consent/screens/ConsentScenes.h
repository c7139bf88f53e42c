#pragma once

#include "engine/core/Scenes.h"
#include "game/Gavelon.h"

namespace Gavelon {

void RegisterConsentScenes(Scenes& scenes);

}  // namespace Gavelon
