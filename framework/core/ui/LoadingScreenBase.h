#pragma once

#include "engine/core/Component.h"
#include "framework/KvKit.h"

namespace KvKit {

// What covers the screen while a scene loads or something is awaited. A template's root holds one.
class LoadingScreenBase : public Component {
 public:
  virtual void Show() {}
  // Takes the screen away: at once, unless it has a way of its own to go.
  virtual void Hide();
};

}  // namespace KvKit
