/*
 * Compares the display with the last reported one late in each frame and raises an event when they
 * differ. The single watcher lives in a system of the runtime, which creates it on the first call
 * of Instance().
 */
#include "framework/core/ui/KvScreenResizeWatcher.h"

#include <cmath>

#include "engine/core/Runtime.h"
#include "engine/core/Scenes.h"

namespace KvKit {

namespace {

struct KeptWatcher {
  static constexpr bool IsSystem = true;

  // The member below is initialized before this body runs, so the watcher exists here.
  KeptWatcher() { System<Scenes>().Keep(watcher->GetObject()); }

  Ref<KvScreenResizeWatcher> watcher =
      System<Scenes>().CreateObject("KvScreenResizeWatcher").Add<KvScreenResizeWatcher>();
};

}  // namespace

KvScreenResizeWatcher& KvScreenResizeWatcher::Instance() { return *System<KeptWatcher>().watcher; }

void KvScreenResizeWatcher::LateUpdate() {
  const Display& display = System<Display>();
  // The comparison is with the last reported size, not that of the last frame, so small steps add
  // up: two of 0.5 are reported together.
  const bool isResized = std::abs(display.Size.x - known.Size.x) >= 1 || std::abs(display.Size.y - known.Size.y) >= 1;
  if (!isResized && display.SafeArea == known.SafeArea && !isForced) return;
  // The flag and the known display are updated before the event, so a listener that forces a
  // resize gets another report in the next frame.
  isForced = false;
  known = display;
  ScreenSizeChangedEvent();
}

}  // namespace KvKit
