#pragma once

#include "engine/ui/Widgets.h"
#include "game/Gavelon.h"

namespace Gavelon {

// A notice that is shown from each TryingToReconnectSignal to its ReconnectionFinishedSignal. Taps go through it, and
// it is seen over popups too.
Widget& AddReconnectionNotice(WidgetParent parent);

}  // namespace Gavelon
