#pragma once

#include "engine/ui/Widgets.h"
#include "game/Gavelon.h"

namespace Gavelon {

// Adds the login screen's button that opens the privacy consent again, unless the remote configuration switches it off.
void AddPrivacyButton(WidgetParent login);

}  // namespace Gavelon
