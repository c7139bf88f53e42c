#pragma once

#include "engine/core/Scenes.h"
#include "game/Gavelon.h"

namespace Gavelon {

void RegisterStoreScenes(Scenes& scenes);

}  // namespace Gavelon
