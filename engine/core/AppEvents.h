#pragma once

#include "engine/core/Event.h"

namespace Engine {

// The app's lifecycle events. The window loop, or a test, raises them between two frames.
struct AppEvents {
  static constexpr bool IsSystem = true;

  Event<> Paused;  // moved to the background, where the system may kill it at any moment
  Event<> Resumed;
  Event<> GotFocus;
  Event<> LostFocus;
  Event<> LowMemory;
  Event<> Quitting;  // the last frame has run

  // Ends the app as a phone does, where the game loses the focus and moves to the background before it quits.
  void Quit() {
    if (hasFocus) LostFocus();
    Paused();
    Quitting();
  }

 private:
  bool hasFocus = true;
  Subscription losing = LostFocus.Listen([this] { hasFocus = false; });
  Subscription getting = GotFocus.Listen([this] { hasFocus = true; });
};

}  // namespace Engine
