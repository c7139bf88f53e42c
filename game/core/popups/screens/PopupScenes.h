#pragma once

#include "engine/core/Scenes.h"
#include "game/Gavelon.h"

namespace Gavelon {

void RegisterPopupScenes(Scenes& scenes);

}  // namespace Gavelon
