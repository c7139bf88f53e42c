#pragma once

#include <vector>

#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include "framework/core/app/IKvAppComponent.h"

namespace KvKit {

// The engine's events, for code that is neither a module nor a component.
struct IEngineEventProxy {
  Event<bool> PauseEvent;  // true: the app went to the background; false: it is back
  Event<> ShutdownEvent;
  Event<> UpdateEvent;  // every frame
};

// Initialises the app's modules one after the other, and forwards the app's lifecycle events to them: start, resume and
// focus in the order of registration; pause, loss of focus and shutdown in reverse order. If a module throws, the
// exception is logged and the other modules are still notified.
class KvAppLifecycleManager final : public Component, public IEngineEventProxy {
 public:
  // From 0 to 1, while modules start.
  Event<float> ModuleProgressEvent;

  // The module must live as long as the running game: see KvModules.h.
  void RegisterModule(IKvAppComponent& module) { modules.push_back(&module); }

  // Finishes when the last module reports that it is initialised. One that throws counts as finished.
  Task<> InitializeModules();
  void ShutdownModules();
  void ForcePersist();

  void Created() override;
  void Update() override { UpdateEvent(); }

 private:
  using Notification = void (IKvAppComponent::*)();

  void Notify(Notification what);
  void NotifyInReverse(Notification what);

  std::vector<IKvAppComponent*> modules;
};

}  // namespace KvKit
