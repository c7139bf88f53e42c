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
};

}  // namespace Engine
