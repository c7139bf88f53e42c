#pragma once

#include "engine/core/Scenes.h"
#include "game/Gavelon.h"

namespace Gavelon {

void RegisterGiftScenes(Scenes& scenes);

}  // namespace Gavelon
