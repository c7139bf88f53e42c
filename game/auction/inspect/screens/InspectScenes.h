/*
 * Declares the registration of the inspect scene, needed before its loading.
 */
#pragma once

#include "engine/core/Scenes.h"
#include "game/Gavelon.h"

namespace Gavelon {

void RegisterInspectScenes(Scenes& scenes);

}  // namespace Gavelon
