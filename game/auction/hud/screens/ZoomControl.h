#pragma once

#include "engine/ui/Widgets.h"
#include "game/Gavelon.h"

namespace Gavelon {

// Zooms in on the lot for as long as the player holds its button; sliding the finger sideways pans. A tap shows the
// hint to hold the button. It is hidden until the bidding starts, and while the player chooses the target of a power.
Button& AddZoomControl(WidgetParent parent);

}  // namespace Gavelon
