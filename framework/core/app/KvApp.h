#pragma once

#include <functional>
#include <string_view>

#include "engine/core/Event.h"
#include "engine/core/Runtime.h"
#include "engine/core/Scenes.h"
#include "framework/core/app/KvAppLifecycleManager.h"
#include "framework/core/app/KvArguments.h"

namespace KvKit {

class IAudioManager;
class IAuthProvider;
class IKvLogin;
class IKvRealWorldClocks;
class IPrivacyPolicy;
class IRatingProvider;
class IRemoteConfig;
class ISession;
class ISocialNetwork;
class KvInstanceManager;

// The app: starts the framework with the game's first scene, and is the way to the framework's modules from then on.
//
//   KvApp::Initialize(std::move(arguments), &splashScreen);
//   KvApp::Login().Login(Providers::Facebook);
//
// Start-up waits for the hosted backend, brings stored data up to date, makes the modules (KvModules.cpp lists them),
// initialises them one after the other, and loads the game's first scene. A module can be asked for as soon as it is
// made; asking earlier is an error.
class KvApp {
 public:
  // Makes the game's own modules and registers them, after those of the framework.
  using CustomModules = std::function<void(KvAppLifecycleManager&)>;

  // Returns at once; start-up takes several frames. The splash screen is shown until the first scene is there. A second
  // call is refused until Shutdown().
  static void Initialize(KvArguments arguments, const Template* splashLoadingScreen = nullptr,
                         std::function<void()> gameCallback = nullptr, CustomModules customModulesCreation = nullptr);
  static bool IsInitialized();

  // Ends the modules and all that is kept across scenes. LaunchApp() then starts again with the first registered scene.
  static void Shutdown();
  static void LaunchApp();
  static void Reset();
  static void ForcePersist();

  // From 0 to 1, while the app starts.
  static Event<float>& InitializationProgressEvent();
  static Event<>& ScreenSizeChangedEvent();
  static void ForceScreenResizeEvent();

  // The modules.
  static IAudioManager& Audio() { return Module<IAudioManager>(); }
  static IAuthProvider& Auth() { return Module<IAuthProvider>(); }
  static IKvRealWorldClocks& Clocks() { return Module<IKvRealWorldClocks>(); }
  static IKvLogin& Login() { return Module<IKvLogin>(); }
  static IPrivacyPolicy& PrivacyPolicy() { return Module<IPrivacyPolicy>(); }
  static IRatingProvider& Rating() { return Module<IRatingProvider>(); }
  static IRemoteConfig& RemoteConfig() { return Module<IRemoteConfig>(); }
  static ISession& Session() { return Module<ISession>(); }
  static ISocialNetwork& Social() { return Module<ISocialNetwork>(); }

  static KvInstanceManager& InstanceManager();
  static IEngineEventProxy& EngineEventProxy() { return LifecycleManager(); }
  // Tasks and timers that belong to the app, not to a scene, hang on this.
  static Owner& RoutineManager() { return LifecycleManager(); }

 private:
  static KvAppLifecycleManager& LifecycleManager();

  template <class Interface>
  static Interface& Module() {
    return Runtime::Current().Require<Interface>();
  }
};

}  // namespace KvKit
