#pragma once

#include <vector>

#include "game/Gavelon.h"

namespace Gavelon {

// A scene of Layer::Panel that opens over the lobby, at most once at a time. ShowLobbyMainScreen closes all of them.
// Only `Scene` is required.
struct SubScreen {
  const char* Scene;
  const char* Button = nullptr;  // the name of the lobby's button or tab that opens it

  // It takes the place of the main view and of the other scenes of its group, and the back key returns to the main
  // view. Otherwise it lies over whatever is shown, and handles the back key itself.
  bool ClosesMainView = false;
  const char* Group = "";

  // For a feature of several scenes: names the one that must be open first, and the group that closes with this screen.
  const char* (*OpenedBefore)() = nullptr;
  const char* GroupToClose = nullptr;

  // Called when the lobby has opened or closed it: the place for its signals.
  void (*Opened)() = nullptr;
  void (*Closed)() = nullptr;

  // For the analytics, when it opens.
  const char* ScreenName = nullptr;
  const char* AccessEvent = nullptr;
};

std::vector<SubScreen> LobbySubScreens();

}  // namespace Gavelon
