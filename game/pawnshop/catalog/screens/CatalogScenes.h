#pragma once

#include "engine/core/Scenes.h"
#include "game/Gavelon.h"

namespace Gavelon {

void RegisterCatalogScenes(Scenes& scenes);

}  // namespace Gavelon
