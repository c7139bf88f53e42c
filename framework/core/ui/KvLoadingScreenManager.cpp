/*
 * Covers the game with a single loading screen while a scene loads or a wait runs. The public
 * calls show the screen, start a task that continues in later frames, and return the screen at
 * once, or null if there is none. Overlapping tasks share the screen, the force-finish flag and
 * the count of running loads, and each ends in HideScreen(). The back key is off from the start of
 * a task until the screen is hidden.
 */
#include "framework/core/ui/KvLoadingScreenManager.h"

#include <utility>

#include "engine/core/Console.h"
#include "engine/core/Waits.h"
#include "engine/ui/Widget.h"
#include "framework/core/logging/KvDebug.h"
#include "framework/core/ui/KvBackKeyManager.h"
#include "framework/core/ui/KvInstanceManager.h"

namespace KvKit {

// A pooled screen returns to its pool, and any other is destroyed at the end of the frame.
void LoadingScreenBase::Hide() { System<KvInstanceManager>().Destroy(*this); }

// The loading screen is a child of this kept object, which would lie below every scene.
void KvLoadingScreenManager::Created() {
  KvSingleton::Created();
  GetObject().Add<Widget>().Filling().LiftedTo = Layer::Panel;
}

LoadingScreenBase* KvLoadingScreenManager::LoadScene(const std::string& targetSceneName, const Template* loadingScreen,
                                                     float minWaitTime) {
  if (targetSceneName.empty()) {
    KvDebug::LogWarning("KvLoadingScreenManager: null/empty scene name cannot be loaded!");
    return nullptr;
  }
  KvDebug::Log("LoadingScreen: Started loading " + targetSceneName);
  auto& manager = Instance();
  LoadingScreenBase* screen = manager.ShowScreen(loadingScreen);
  manager.LoadBehindScreen(targetSceneName, "scene: " + targetSceneName, minWaitTime);
  return screen;
}

LoadingScreenBase* KvLoadingScreenManager::LoadScene(int sceneIndex, const Template* loadingScreen, float minWaitTime) {
  // Checked before the cast to size_t below, which would turn -1 into a huge index.
  if (sceneIndex < 0) {
    KvDebug::LogWarning(Format("KvLoadingScreenManager: not acceptable scene index - {0}", sceneIndex));
    return nullptr;
  }
  KvDebug::Log(Format("KvLoadingScreenManager: Started loading {0}", sceneIndex));
  auto& manager = Instance();
  LoadingScreenBase* screen = manager.ShowScreen(loadingScreen);
  manager.LoadBehindScreen(System<Scenes>().NameAt(static_cast<size_t>(sceneIndex)),
                           Format("scene at index: {0}", sceneIndex), minWaitTime);
  return screen;
}

// With a time of 0 or less, the screen stays until ForceFinish(true) or until a finished load
// hides it. Otherwise it stays for that time, which ForceFinish(true) can cut short.
LoadingScreenBase* KvLoadingScreenManager::WaitScreen(float minWaitTime, const Template* loadingScreen) {
  auto& manager = Instance();
  LoadingScreenBase* screen = manager.ShowScreen(loadingScreen);
  manager.WaitBehindScreen(minWaitTime);
  return screen;
}

void KvLoadingScreenManager::ForceFinish(bool value) {
  // Ignored without a screen, as a flag left set would end the next WaitScreen() at once.
  if (Instance().instantiatedScreen) Instance().forceFinished = value;
}

LoadingScreenBase* KvLoadingScreenManager::ShowScreen(const Template* loadingScreen) {
  if (!loadingScreen) loadingScreen = DefaultLoadingTemplate;
  // A screen that is already up is used again, even if another template is asked for. With neither
  // a given nor a default template, the result is null and the task runs without a screen.
  if (!instantiatedScreen && loadingScreen) {
    instantiatedScreen = System<KvInstanceManager>().InstantiateAs<LoadingScreenBase>(*loadingScreen, &GetObject());
    if (instantiatedScreen) instantiatedScreen->Show();
  }
  return instantiatedScreen.Get();
}

// Takes its strings by value, because the caller's temporaries are gone when the task resumes
// after its first wait.
Task<> KvLoadingScreenManager::LoadBehindScreen(std::string scene, std::string description, float minWaitTime) {
  forceFinished = false;
  // Counted before the first wait, so that another task ending meanwhile can't hide the screen.
  ++totalLoadSceneOps;
  KvBackKeyManager::Instance().EnableHandleBackKey(false);
  // The minimum time passes before the load starts, so it adds to the loading time. ForceFinish()
  // shortens just this wait, not the load.
  co_await Finish(minWaitTime, false);
  try {
    co_await System<Scenes>().Load(std::move(scene));
    KvDebug::Log("KvLoadingScreenManager: Finished loading " + description);
  } catch (const std::exception&) {
    LogException("KvLoadingScreenManager", std::current_exception());
  }
  // Must come before HideScreen(), which does nothing but reset the flag while loads are counted.
  // With two loads running, the first to end leaves 1 and the screen stays; the second leaves 0
  // and hides it.
  --totalLoadSceneOps;
  HideScreen();
}

// Waits are not counted: a wait that ends during a load leaves the screen up, but a load that ends
// during a wait hides it.
Task<> KvLoadingScreenManager::WaitBehindScreen(float minWaitTime) {
  KvBackKeyManager::Instance().EnableHandleBackKey(false);
  co_await Finish(minWaitTime, true);
  KvDebug::Log("KvLoadingScreenManager: finished loading process");
  HideScreen();
}

Task<> KvLoadingScreenManager::Finish(float time, bool needsForceFinish) {
  // Only WaitScreen() can wait without a time limit. A load with a time of 0 gets an end that has
  // already been reached and goes straight on.
  const bool waitsForForceFinish = time <= 0 && needsForceFinish;
  KvDebug::Log(waitsForForceFinish ? "KvLoadingScreenManager: Started loading process - wait for force finish"
                                   : Format("KvLoadingScreenManager: Started loading process - wait for {0}s", time));
  const double end = System<Clock>().GameTime() + time;
  co_await Until([this, waitsForForceFinish, end] {
    // If a load has hidden the screen meanwhile, ForceFinish no longer works, so the wait must end by itself.
    return forceFinished || (waitsForForceFinish ? !instantiatedScreen : System<Clock>().GameTime() >= end);
  });
}

void KvLoadingScreenManager::HideScreen() {
  forceFinished = false;
  if (totalLoadSceneOps > 0) return;
  KvBackKeyManager::Instance().EnableHandleBackKey(true);
  // The member is emptied before Hide() runs, so a screen requested from there is a new one. When
  // two tasks end one after the other, the second finds null and hides nothing.
  if (auto screen = std::exchange(instantiatedScreen, nullptr)) screen->Hide();
}

}  // namespace KvKit
