#pragma once

#include "engine/core/Scenes.h"
#include "game/Gavelon.h"

namespace Gavelon {

void RegisterAvatarScenes(Scenes& scenes);

}  // namespace Gavelon
