#pragma once

#include "framework/KvKit.h"

namespace KvKit {

// A module of the framework. Modules are initialised one after the other at start-up, and then receive the app's
// lifecycle events. Override the ones that the module needs.
class IKvAppComponent {
 public:
  virtual ~IKvAppComponent() = default;

  virtual void Initialize() {}
  virtual void Shutdown() {}
  virtual void NotifyAppPause() {}
  virtual void NotifyAppResume() {}
  virtual void NotifyGotFocus() {}
  virtual void NotifyLostFocus() {}
  virtual void ForcePersist() {}  // save unsaved state now

  // The next module is initialised once this returns true.
  virtual bool Initialized() const { return true; }
};

}  // namespace KvKit
