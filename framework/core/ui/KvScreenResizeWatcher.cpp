#include "framework/core/ui/KvScreenResizeWatcher.h"

#include <cmath>

namespace KvKit {

void KvScreenResizeWatcher::LateUpdate() {
  const Display& display = System<Display>();
  const bool isResized = std::abs(display.Size.x - known.Size.x) >= 1 || std::abs(display.Size.y - known.Size.y) >= 1;
  if (!isResized && display.SafeArea == known.SafeArea && !isForced) return;
  isForced = false;
  known = display;
  ScreenSizeChangedEvent();
}

}  // namespace KvKit
