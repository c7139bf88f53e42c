#pragma once

#include "framework/KvKit.h"

namespace KvKit {

// A module of the framework: started with the app, one after the other, and told what happens to the app from then on.
// A module overrides what concerns it.
class IKvAppComponent {
 public:
  virtual ~IKvAppComponent() = default;

  virtual void Initialize() {}
  virtual void Shutdown() {}
  virtual void NotifyAppPause() {}
  virtual void NotifyAppResume() {}
  virtual void NotifyGotFocus() {}
  virtual void NotifyLostFocus() {}
  virtual void ForcePersist() {}  // write now what is only in memory

  // The next module starts when this one says so.
  virtual bool Initialized() const { return true; }
};

}  // namespace KvKit
