#pragma once

#include <string>

#include "engine/core/Object.h"
#include "engine/core/Scenes.h"
#include "framework/core/ui/KvSingleton.h"
#include "framework/core/ui/LoadingScreenBase.h"

namespace KvKit {

// Loads scenes behind a loading screen, or shows one for a wait of its own. Meanwhile the back key does nothing.
//
//   KvLoadingScreenManager::LoadScene("Lobby");
//   KvLoadingScreenManager::WaitScreen(0, &pleaseWait);      // until ForceFinish(true)
//
// One screen is shown at a time: a request while there is one goes on behind it, whatever its own template is. The
// screen goes when no scene loads any more and no wait of its own needs it.
class KvLoadingScreenManager final : public KvSingleton<KvLoadingScreenManager> {
 public:
  // For requests without a template. Without any, the scene loads openly.
  const Template* DefaultLoadingTemplate = nullptr;

  // The new scene opens after `minWaitTime` seconds at the earliest. Returns the screen that is shown; nothing when the
  // scene can't be meant. The index counts the registered scenes from 0.
  static LoadingScreenBase* LoadScene(const std::string& targetSceneName, const Template* loadingScreen = nullptr,
                                      float minWaitTime = 0);
  static LoadingScreenBase* LoadScene(int sceneIndex, const Template* loadingScreen = nullptr, float minWaitTime = 0);

  // With a time of 0, until ForceFinish(true) or until a scene that was loaded meanwhile is there.
  static LoadingScreenBase* WaitScreen(float minWaitTime, const Template* loadingScreen = nullptr);

  // Ends the waits under way.
  static void ForceFinish(bool value);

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
