#pragma once

#include "engine/core/Scenes.h"
#include "game/Gavelon.h"

namespace Gavelon {

void RegisterSettingsScenes(Scenes& scenes);

}  // namespace Gavelon
