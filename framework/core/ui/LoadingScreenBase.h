#pragma once

#include "engine/core/Component.h"
#include "framework/KvKit.h"

namespace KvKit {

// The component of a screen that is shown during a scene load or a wait. It goes on the root of the screen's template.
class LoadingScreenBase : public Component {
 public:
  virtual void Show() {}
  // Destroys the screen. Override this to animate it out first.
  virtual void Hide();
};

}  // namespace KvKit
