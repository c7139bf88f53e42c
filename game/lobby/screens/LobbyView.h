#pragma once

#include "engine/core/Object.h"
#include "game/Gavelon.h"

namespace Gavelon {

// A sub-screen leaves this much free along the lower edge if the lobby's tabs shall stay in sight, and
// Theme::TopBarHeight along the upper edge for the balances.
inline constexpr float LobbyTabBarHeight = 168;

void BuildLobby(Object& root);

}  // namespace Gavelon
