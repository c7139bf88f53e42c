#pragma once

#include "engine/core/Event.h"

namespace Engine {

// What happens to the app as a whole. Whoever drives the runtime raises these between two frames.
struct AppEvents {
  static constexpr bool IsSystem = true;

  Event<> Paused;  // in the background: the game may be ended at any moment from now on
  Event<> Resumed;
  Event<> GotFocus;
  Event<> LostFocus;
  Event<> LowMemory;
  Event<> Quitting;  // the last frame has run
};

}  // namespace Engine
