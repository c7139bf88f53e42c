#pragma once

#include "game/auction/hud/screens/PlayerUIController.h"

namespace Gavelon {

// Builds one player's panel.
PlayerUIController& AddPlayerPanel(WidgetParent parent, std::string name);

}  // namespace Gavelon
