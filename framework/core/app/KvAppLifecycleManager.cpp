#include "framework/core/app/KvAppLifecycleManager.h"

#include "engine/core/AppEvents.h"
#include "engine/core/Console.h"
#include "engine/core/Runtime.h"
#include "engine/core/Waits.h"
#include "framework/core/logging/KvDebug.h"

namespace KvKit {

namespace {

constexpr const char* Source = "KvAppLifecycleManager";

bool IsInitialized(const IKvAppComponent& module) {
  bool isInitialized = true;
  Attempt(Source, [&] { isInitialized = module.Initialized(); });
  return isInitialized;
}

}  // namespace

void KvAppLifecycleManager::Created() {
  auto& app = System<AppEvents>();
  app.Paused.Listen(*this, [this] {
    NotifyInReverse(&IKvAppComponent::NotifyAppPause);
    PauseEvent(true);
  });
  app.Resumed.Listen(*this, [this] {
    Notify(&IKvAppComponent::NotifyAppResume);
    PauseEvent(false);
  });
  app.GotFocus.Listen(*this, [this] { Notify(&IKvAppComponent::NotifyGotFocus); });
  app.LostFocus.Listen(*this, [this] { NotifyInReverse(&IKvAppComponent::NotifyLostFocus); });
  app.Quitting.Listen(*this, [this] {
    ShutdownEvent();
    ShutdownModules();
  });
}

Task<> KvAppLifecycleManager::InitializeModules() {
  ModuleProgressEvent(0);
  const std::vector<IKvAppComponent*> starting = modules;
  for (size_t done = 0; done < starting.size();) {
    IKvAppComponent& module = *starting[done];
    if (Attempt(Source, [&] { module.Initialize(); })) co_await Until([&module] { return IsInitialized(module); });
    ModuleProgressEvent(static_cast<float>(++done) / static_cast<float>(starting.size()));
  }
}

void KvAppLifecycleManager::ShutdownModules() {
  NotifyInReverse(&IKvAppComponent::Shutdown);
  KvDebug::Log("Kv library components have been shutdown");
}

void KvAppLifecycleManager::ForcePersist() { Notify(&IKvAppComponent::ForcePersist); }

void KvAppLifecycleManager::Notify(Notification what) {
  for (size_t i = 0; i < modules.size(); ++i) Attempt(Source, [&] { (modules[i]->*what)(); });
}

void KvAppLifecycleManager::NotifyInReverse(Notification what) {
  for (size_t i = modules.size(); i-- > 0;) Attempt(Source, [&] { (modules[i]->*what)(); });
}

}  // namespace KvKit
