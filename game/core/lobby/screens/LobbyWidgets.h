#pragma once

#include <string>
#include <string_view>

#include "engine/ui/Widgets.h"
#include "game/Gavelon.h"

// What the features add to the lobby: their sub-screens and buttons.
namespace Gavelon {

inline constexpr float TabBarHeight = 168;
inline constexpr float RoundButtonSize = 150;

// The room of a sub-screen: it leaves the balances above it and the lobby's tabs below it in sight.
Widget& AddSubScreen(WidgetParent root, std::string name);

// A button for the lobby's columns "LeftButtons" and "RightButtons".
Button& AddRoundButton(WidgetParent column, std::string name, std::string_view pictureKey);

}  // namespace Gavelon
