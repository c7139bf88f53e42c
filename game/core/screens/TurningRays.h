#pragma once

#include "engine/ui/Widgets.h"
#include "game/Gavelon.h"

namespace Gavelon {

// Light that turns slowly, to be put behind a prize.
Image& AddTurningRays(WidgetParent parent, float size);

}  // namespace Gavelon
