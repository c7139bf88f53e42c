#include "game/core/lobby/screens/LobbyWidgets.h"

namespace Gavelon {

using namespace Theme;

Widget& AddSubScreen(WidgetParent root, std::string name) {
  Widget& room = AddWidget<Widget>(root, std::move(name)).Filling().Sized(0, -TopBarHeight - TabBarHeight);
  room.GetObject().Position.y = (TabBarHeight - TopBarHeight) / 2;
  return room;
}

Button& AddRoundButton(WidgetParent column, std::string name, std::string_view pictureKey) {
  Button& button =
      AddIconButton(column, std::move(name), pictureKey).Sized(RoundButtonSize, RoundButtonSize + ButtonDepth);
  button.Face.radius = RoundButtonSize / 2;
  return button;
}

}  // namespace Gavelon
