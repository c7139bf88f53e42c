#pragma once

#include <string>
#include <string_view>

#include "engine/ui/Widgets.h"
#include "game/Gavelon.h"

namespace Gavelon {

// The room of a sub-screen: it leaves the balances above it and the lobby's tabs below it in sight.
Widget& AddSubScreen(WidgetParent root, std::string name);

// A button for the lobby's columns "LeftButtons" and "RightButtons".
Button& AddRoundButton(WidgetParent column, std::string name, std::string_view pictureKey);

void BuildLobby(Object& root);

}  // namespace Gavelon
