#pragma once

#include "engine/ui/Widgets.h"
#include "game/store/StoreSections.h"

namespace Gavelon {

// The wooden sign from which a section hangs: its title, a flag if something in it is new, and the time that is left.
Widget& AddSectionSign(WidgetParent page, const StoreSection& section);

}  // namespace Gavelon
