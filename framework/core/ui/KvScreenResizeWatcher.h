#pragma once

#include "engine/core/Component.h"
#include "engine/ui/Widget.h"
#include "framework/KvKit.h"

namespace KvKit {

// Detects changes of the screen's size and of its safe area, the part without notches and rounded corners. The first
// frame counts as such a change.
class KvScreenResizeWatcher final : public Component {
 public:
  // Unlike a KvSingleton, it survives KvApp::Shutdown, and so do its listeners.
  static KvScreenResizeWatcher& Instance();

  Event<> ScreenSizeChangedEvent;

  // The next frame counts as a change, whatever the screen does.
  void ForceScreenResize() { isForced = true; }

  void LateUpdate() override;

 private:
  Display known;
  bool isForced = true;
};

}  // namespace KvKit
