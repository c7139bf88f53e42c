#pragma once

#include "game/auction/hud/screens/PlayerUIController.h"

namespace Gavelon {

// Builds one player's panel. Its child "PowerSlot" is the place for what powers show.
PlayerUIController& AddPlayerPanel(WidgetParent parent, std::string name);

}  // namespace Gavelon
