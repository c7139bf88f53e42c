/*
 * Runs the app's start-up and shutdown. Initialize launches the coroutine Start, which opens the
 * databases, migrates stored data, creates and initialises the modules and loads the first scene,
 * reporting progress on the way. The order matters, since each stage uses what the earlier ones
 * have prepared. The App system holds the state that KvApp's static functions share, including the
 * running task, which lets Shutdown stop a start that is still under way.
 */
#include "framework/core/app/KvApp.h"

#include <optional>
#include <utility>

#include "engine/core/Clock.h"
#include "engine/core/Console.h"
#include "engine/core/Waits.h"
#include "engine/data/Rounding.h"
#include "framework/core/analytics/KvAnalytics.h"
#include "framework/core/app/AppAnalytics.h"
#include "framework/core/app/FixtureManager.h"
#include "framework/core/app/Install.h"
#include "framework/core/app/KvBackend.h"
#include "framework/core/app/KvModules.h"
#include "framework/core/debug/KvDebugTools.h"
#include "framework/core/logging/BuildConfig.h"
#include "framework/core/persistence/KvPlayerPrefs.h"
#include "framework/core/ui/KvInstanceManager.h"
#include "framework/core/ui/KvLoadingScreenManager.h"
#include "framework/core/ui/KvScreenResizeWatcher.h"

namespace KvKit {

namespace {

constexpr const char* Source = "KvApp";

constexpr float START_PROGRESS = 0;
constexpr float BACKEND_DEPENDENCIES_CHECKED_PROGRESS = 0.05f;
constexpr float BACKEND_INITIALIZED_PROGRESS = 0.1f;
constexpr float MIGRATION_SCRIPTS_RAN_PROGRESS = 0.15f;
// Initialising the modules fills the range from here to MODULES_LOADED_PROGRESS.
constexpr float MODULES_CREATED_PROGRESS = 0.2f;
constexpr float MODULES_LOADED_PROGRESS = 0.9f;
constexpr float FINISH_INITIALIZATION_PROGRESS = 1;

constexpr double SecondsBetweenAttempts = 3;

constexpr const char* KVAPP_INITIALIZATION_ERROR = "[KvApp] Already initialized. Should not initialize again!";

struct App {
  static constexpr bool IsSystem = true;

  App() {
    Object& object = System<Scenes>().CreateObject("KvAppLifecycleManager");
    System<Scenes>().Keep(object);  // not through the instance manager, so that it survives Shutdown
    lifecycleManager = object.Add<KvAppLifecycleManager>();
  }

  Ref<KvAppLifecycleManager> lifecycleManager;
  Event<float> progress;
  Event<> databaseFailed;
  bool isInitialized = false;
  std::optional<KvArguments> moduleArguments;  // keeps the game's providers alive for the modules
  Task<> starting;
};

void Report(float progress) { System<App>().progress(progress); }

// Keeps a date that is already stored.
void SetCreationDate() {
  if (KvPlayerPrefs::GetOrDefault(CREATION_DATE_PLAYER_PREFS, std::optional<DateTime>())) return;
  // Stores the local calendar date, without the time of day.
  KvPlayerPrefs::Set(CREATION_DATE_PLAYER_PREFS, System<Clock>().LocalNow().Date());
}

void SendCreationDateToAnalytics() {
  const auto date = KvPlayerPrefs::GetOrDefault(CREATION_DATE_PLAYER_PREFS, std::optional<DateTime>());
  if (!date) return;
  const std::string text = date->Format(DateTime::CompactDatePattern);
  KvDebug::Log("Creation date: " + text);
  KvAnalytics::Instance().SetUserProperty("creation_date", text);
}

// If a module's constructor throws, the app starts without it and without the modules that depend on it.
void CreateModules(KvAppLifecycleManager& manager, const KvArguments& arguments, const KvApp::CustomModules& custom) {
  auto& given = System<App>().moduleArguments;
  // Shutdown leaves these arguments set, so a later start in the same run keeps the modules and
  // arguments of the first one, and doesn't call the custom function again.
  if (given) return;
  // Stored before any module is made, because the modules are given this copy. The coroutine's own
  // arguments end with Start.
  given = arguments;
  // Each row has its own attempt, so one that throws doesn't keep the following rows from being
  // tried. A row may also return null, and then nothing is registered.
  for (const MakeKvModule make : System<KvModules>().Rows)
    Attempt(Source, [&] {
      if (IKvAppComponent* module = make(*given)) manager.RegisterModule(*module);
    });
  if (custom) Attempt(Source, [&] { custom(manager); });
}

void ReportModuleProgress(float progress) {
  KvDebug::Log(Format("Module initialization progress: {0}%", Floor(progress * 100)));
  // Maps the modules' own 0 to 1 onto the range from 0.2 to 0.9: at 0.5 the log says 50%, and the
  // app reports 0.2 + 0.7 * 0.5 = 0.55.
  Report(MODULES_CREATED_PROGRESS + (MODULES_LOADED_PROGRESS - MODULES_CREATED_PROGRESS) * progress);
}

void ActivateDebugTools() {
  if (BuildConfig::Get().debugTools) KvDebugTools::InstantiateKvCanvas(KvApp::InstanceManager());
}

void ReportInitializationTime(TimeSpan time) {
  KvDebug::LogColor("[KvApp] initialization time = " + time.ToText(), "#31ce3e");
  if (Install::IsInstall())
    AppAnalytics(KvAnalytics::Instance()).LogInstall(WebRequests::GetInternetStatus(), false, time);
}

void LoadFirstScene(const std::string& scene) {
  if (scene.empty())
    KvLoadingScreenManager::LoadScene(1);
  else
    KvLoadingScreenManager::LoadScene(scene);
}

// Takes its parameters by value, because the coroutine goes on after Initialize has returned and
// its arguments are gone.
Task<> Start(Ref<KvAppLifecycleManager> manager, KvArguments arguments, std::function<void()> gameCallback,
             KvApp::CustomModules customModulesCreation) {
  // Taken before the first wait, so the reported time includes the backend check and any database
  // retries, but not the game's callback or the loading of the first scene.
  const DateTime startLoadingTime = System<Clock>().UtcNow();
  const Task<> backend = KvBackend::CheckBackendDependencies();
  Report(BACKEND_DEPENDENCIES_CHECKED_PROGRESS);
  co_await backend;
  const auto openDatabases = [&] {
    LibraryDatabase::Instance();
    // A retry runs the whole function again, so the game's function may be called several times
    // until it returns without an exception.
    if (arguments.OpenGameDatabase) arguments.OpenGameDatabase();
  };
  while (!Attempt(Source, openDatabases)) {  // without them, the player would start anew
    System<App>().databaseFailed();
    co_await RealSeconds(SecondsBetweenAttempts);
  }
  co_await EndOfFrame();

  Report(BACKEND_INITIALIZED_PROGRESS);
  KvDebug::RegisterLogHandler();
  // Needs the open databases, and has to come before SetCreationDate: the fixture gives an older
  // installation without a date the earliest one, which would otherwise become today's. The
  // modules are also created after it, so they find migrated data. A failed fixture doesn't stop
  // start-up.
  FixtureManager(arguments.GameFixturesProvider).RunFixtures();
  Report(MIGRATION_SCRIPTS_RAN_PROGRESS);
  SetCreationDate();
  CreateModules(*manager, arguments, customModulesCreation);
  Report(MODULES_CREATED_PROGRESS);
  SendCreationDateToAnalytics();

  // Listens before initialisation begins, so that no module's progress is missed.
  const Subscription progress = manager->ModuleProgressEvent.Listen(ReportModuleProgress);
  co_await manager->InitializeModules();
  Report(FINISH_INITIALIZATION_PROGRESS);
  // Set before the game's callback, which can therefore count on IsInitialized() being true. An
  // exception from the callback doesn't prevent the first scene from loading.
  System<App>().isInitialized = true;
  Attempt(Source, ActivateDebugTools);
  ReportInitializationTime(System<Clock>().UtcNow() - startLoadingTime);
  if (gameCallback) Attempt(Source, gameCallback);
  LoadFirstScene(arguments.GameFirstScene);
}

}  // namespace

void KvApp::Initialize(KvArguments arguments, const Template* splashLoadingScreen, std::function<void()> gameCallback,
                       CustomModules customModulesCreation) {
  auto& app = System<App>();
  Report(START_PROGRESS);
  // The task covers the frames in which start-up is still running, and the flag the time after it
  // has finished.
  if (app.isInitialized || app.starting.IsRunning()) return KvDebug::LogError(KVAPP_INITIALIZATION_ERROR);
  if (splashLoadingScreen) KvLoadingScreenManager::WaitScreen(0, splashLoadingScreen);
  app.starting =
      Start(app.lifecycleManager, std::move(arguments), std::move(gameCallback), std::move(customModulesCreation));
}

bool KvApp::IsInitialized() { return System<App>().isInitialized; }

void KvApp::Shutdown() {
  auto& app = System<App>();
  // Stopped first, so that a start still in progress can't go on to create or initialise modules
  // while they are being shut down.
  app.starting.Stop();
  app.lifecycleManager->ShutdownModules();
  app.isInitialized = false;
  InstanceManager().Shutdown();
  // Closed last, so that modules and kept objects can still store preferences while they shut
  // down.
  LibraryDatabase::Close();
}

void KvApp::LaunchApp() {
  // Makes the instance manager ready again after Shutdown, before any scene needs it. The modules
  // aren't started here; that takes another call of Initialize.
  InstanceManager().Initialize();
  System<Scenes>().Restart();
}

void KvApp::Reset() {
  Shutdown();
  LaunchApp();
}

void KvApp::ForcePersist() { LifecycleManager().ForcePersist(); }

Event<float>& KvApp::InitializationProgressEvent() { return System<App>().progress; }
Event<>& KvApp::DatabaseFailedEvent() { return System<App>().databaseFailed; }
Event<>& KvApp::ScreenSizeChangedEvent() { return KvScreenResizeWatcher::Instance().ScreenSizeChangedEvent; }
void KvApp::ForceScreenResizeEvent() { KvScreenResizeWatcher::Instance().ForceScreenResize(); }

KvInstanceManager& KvApp::InstanceManager() { return System<KvInstanceManager>(); }
KvAppLifecycleManager& KvApp::LifecycleManager() { return *System<App>().lifecycleManager; }

}  // namespace KvKit
