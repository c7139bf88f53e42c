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
class ICloudSaveServices;
class ICloudStorage;
class IKvLocalSave;
class IDLCManager;
class IKvLogin;
class IKvRealWorldClocks;
class IPrivacyPolicy;
class IRatingProvider;
class IRemoteConfig;
class ISaveArchive;
class ISession;
class ISocialNetwork;
class KvInstanceManager;

// Starts the framework, and gives access to its modules.
//
//   KvApp::Initialize(std::move(arguments), &splashScreen);
//   KvApp::Login().Login(Providers::Facebook);
//
// Start-up waits for the hosted backend, migrates stored data, creates the modules (framework/KvModules.cpp lists
// them), initialises them one after the other, and loads the game's first scene. A module's accessor throws until the
// module has been created.
class KvApp {
 public:
  // Creates and registers the game's own modules, after those of the framework.
  using CustomModules = std::function<void(KvAppLifecycleManager&)>;

  // Returns immediately; start-up takes several frames. The splash screen is shown until the first scene has loaded.
  // A second call is refused until Shutdown().
  static void Initialize(KvArguments arguments, const Template* splashLoadingScreen = nullptr,
                         std::function<void()> gameCallback = nullptr, CustomModules customModulesCreation = nullptr);
  static bool IsInitialized();

  // Shuts the modules down, destroys the objects that the instance manager keeps across scenes, and closes the
  // preferences' database. LaunchApp() then starts again with the first registered scene.
  static void Shutdown();
  static void LaunchApp();
  static void Reset();
  static void ForcePersist();

  // From 0 to 1, while the app starts.
  static Event<float>& InitializationProgressEvent();
  // The preferences can't be opened. Start-up tries again until they can.
  static Event<>& DatabaseFailedEvent();
  static Event<>& ScreenSizeChangedEvent();
  static void ForceScreenResizeEvent();

  // The modules.
  static IAudioManager& Audio() { return Module<IAudioManager>(); }
  static IAuthProvider& Auth() { return Module<IAuthProvider>(); }
  static IKvRealWorldClocks& Clocks() { return Module<IKvRealWorldClocks>(); }
  static ICloudSaveServices& CloudSave() { return Module<ICloudSaveServices>(); }
  static ICloudStorage& CloudStorage() { return Module<ICloudStorage>(); }
  static IKvLocalSave& LocalSave() { return Module<IKvLocalSave>(); }
  static IDLCManager& DLC() { return Module<IDLCManager>(); }
  static IKvLogin& Login() { return Module<IKvLogin>(); }
  static IPrivacyPolicy& PrivacyPolicy() { return Module<IPrivacyPolicy>(); }
  static IRatingProvider& Rating() { return Module<IRatingProvider>(); }
  static IRemoteConfig& RemoteConfig() { return Module<IRemoteConfig>(); }
  static ISaveArchive& SaveArchive() { return Module<ISaveArchive>(); }
  static ISession& Session() { return Module<ISession>(); }
  static ISocialNetwork& Social() { return Module<ISocialNetwork>(); }

  static KvInstanceManager& InstanceManager();
  static IEngineEventProxy& EngineEventProxy() { return LifecycleManager(); }
  // The owner for tasks and timers that belong to the app rather than to a scene.
  static Owner& RoutineManager() { return LifecycleManager(); }

 private:
  static KvAppLifecycleManager& LifecycleManager();

  template <class Interface>
  static Interface& Module() {
    return Runtime::Current().Require<Interface>();
  }
};

}  // namespace KvKit
