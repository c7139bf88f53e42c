#pragma once

#include <string>

#include "engine/core/Object.h"
#include "engine/core/Scenes.h"
#include "framework/core/ui/KvSingleton.h"
#include "framework/core/ui/LoadingScreenBase.h"

namespace KvKit {

// Loads scenes behind a loading screen, or shows one just for a wait. The back key is off meanwhile. The
// loading screen covers screens and panels; popups open over it.
//
//   KvLoadingScreenManager::LoadScene("Lobby");
//   KvLoadingScreenManager::WaitScreen(0, &pleaseWait);      // until ForceFinish(true)
//
// Only one screen is shown at a time: a request that comes while one is shown reuses it and ignores its own template.
// The screen is hidden when a load or a wait ends and no other load is in progress.
class KvLoadingScreenManager final : public KvSingleton<KvLoadingScreenManager> {
 public:
  // Used for requests without a template. If this is null too, the scene loads without a loading screen.
  const Template* DefaultLoadingTemplate = nullptr;

  // The new scene opens after `minWaitTime` seconds at the earliest. Returns the screen that is shown, or null for an
  // empty name or a negative index. The index counts the registered scenes from 0.
  static LoadingScreenBase* LoadScene(const std::string& targetSceneName, const Template* loadingScreen = nullptr,
                                      float minWaitTime = 0);
  static LoadingScreenBase* LoadScene(int sceneIndex, const Template* loadingScreen = nullptr, float minWaitTime = 0);

  // With a time of 0, the wait lasts until ForceFinish(true), or until a scene load ends and hides the screen.
  static LoadingScreenBase* WaitScreen(float minWaitTime, const Template* loadingScreen = nullptr);

  // With true, ends the waits that are in progress.
  static void ForceFinish(bool value);

  void Created() override;

 private:
  LoadingScreenBase* ShowScreen(const Template* loadingScreen);
  Task<> LoadBehindScreen(std::string scene, std::string description, float minWaitTime);
  Task<> WaitBehindScreen(float minWaitTime);
  Task<> Finish(float time, bool needsForceFinish);
  void HideScreen();

  bool forceFinished = false;
  int totalLoadSceneOps = 0;
  Ref<LoadingScreenBase> instantiatedScreen;
};

}  // namespace KvKit
