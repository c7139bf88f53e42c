#pragma once

#include "engine/ui/Widget.h"
#include "framework/core/ui/KvSingleton.h"

namespace KvKit {

// Notices when the screen has another size, or another part of it is free of notches and rounded corners. The first
// frame counts as such a change.
class KvScreenResizeWatcher final : public KvSingleton<KvScreenResizeWatcher> {
 public:
  Event<> ScreenSizeChangedEvent;

  // The next frame counts as a change, whatever the screen does.
  void ForceScreenResize() { isForced = true; }

  void LateUpdate() override;

 private:
  Display known;
  bool isForced = true;
};

}  // namespace KvKit
