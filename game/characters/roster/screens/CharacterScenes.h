#pragma once

#include "engine/core/Scenes.h"
#include "game/Gavelon.h"

namespace Gavelon {

void RegisterCharacterScenes(Scenes& scenes);

}  // namespace Gavelon
