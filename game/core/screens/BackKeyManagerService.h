#pragma once

#include "framework/core/ui/BackKeyStack.h"
#include "game/Gavelon.h"

namespace Gavelon {

// The device's back key on the game's own screens. Each root screen brings one in its scene and registers it in
// GameServices, in place of that of the screen before; its popups put their actions onto it.
class BackKeyManagerService final : public BackKeyStack {};

}  // namespace Gavelon
