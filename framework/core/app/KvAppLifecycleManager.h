#pragma once

#include <vector>

#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include "framework/core/app/IKvAppComponent.h"

namespace KvKit {

// What the engine tells, for code that is neither a module nor a component.
struct IEngineEventProxy {
  Event<bool> PauseEvent;  // true: the app went to the background; false: it is back
  Event<> ShutdownEvent;
  Event<> UpdateEvent;  // every frame
};

// Starts the app's modules one after the other, and passes on to them what happens to the app: in the order of their
// registration when it starts or comes back, in the reverse order when it goes. A module that fails is logged, and the
// others are still told.
class KvAppLifecycleManager final : public Component, public IEngineEventProxy {
 public:
  // From 0 to 1, while modules start.
  Event<float> ModuleProgressEvent;

  // The module must live as long as the running game: see KvModules.h.
  void RegisterModule(IKvAppComponent& module) { modules.push_back(&module); }

  // Ends when the last module says that it is initialised. One that throws counts as finished.
  Task<> InitializeModules();
  void ShutdownModules();
  void ForcePersist();

  void Created() override;
  void Update() override { UpdateEvent(); }

 private:
  using Notification = void (IKvAppComponent::*)();

  void Tell(Notification what);
  void TellInReverse(Notification what);

  std::vector<IKvAppComponent*> modules;
};

}  // namespace KvKit
