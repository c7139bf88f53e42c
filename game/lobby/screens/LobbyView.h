#pragma once

#include <string>
#include <string_view>

#include "engine/ui/Widgets.h"
#include "game/Gavelon.h"

namespace Gavelon {

// A sub-screen leaves this much free along the lower edge if the lobby's tabs shall stay in sight, and
// Theme::TopBarHeight along the upper edge for the balances.
inline constexpr float LobbyTabBarHeight = 168;

// A button for the lobby's columns "LeftButtons" and "RightButtons".
Button& AddRoundButton(WidgetParent column, std::string name, std::string_view pictureKey);

void BuildLobby(Object& root);

}  // namespace Gavelon
