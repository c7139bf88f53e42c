#include "framework/core/app/KvApp.h"

#include <fmt/ranges.h>
#include <gtest/gtest.h>

#include "engine/core/AppEvents.h"
#include "framework/core/app/KvBackend.h"
#include "framework/core/app/KvModules.h"
#include "framework/core/persistence/KvPlayerPrefs.h"
#include "framework/core/ui/LoadingScreenBase.h"
#include "testing/Stage.h"
#include "vendors/backend/Dependencies.h"

namespace KvKit {
namespace {

// What happens to the modules A, B and C, in the order in which it happens: "+A" when A starts.
struct Diary {
  static constexpr bool IsSystem = true;

  std::string Text;
  bool IsBReady = true;
  bool IsBFaulty = false;

  void Write(const std::string& entry) { Text += Text.empty() ? entry : " " + entry; }
  std::string Take() { return std::exchange(Text, {}); }
};

template <char Name>
class Module final : public IKvAppComponent {
 public:
  void Initialize() override { Write("+"); }
  void Shutdown() override { Write("-"); }
  void NotifyAppPause() override { Write("pause"); }
  void NotifyAppResume() override { Write("resume"); }
  void NotifyGotFocus() override { Write("focus"); }
  void NotifyLostFocus() override { Write("blur"); }
  void ForcePersist() override { Write("save"); }
  bool Initialized() const override { return Name != 'B' || System<Diary>().IsBReady; }

 private:
  static void Write(const std::string& what) {
    auto& diary = System<Diary>();
    if (Name == 'B' && diary.IsBFaulty) throw std::runtime_error("B fails");
    diary.Write(what + Name);
  }
};

template <char Name>
IKvAppComponent* Make(const KvArguments&) {
  return &Runtime::Current().Provide<Module<Name>>();
}

class SplashScreen final : public LoadingScreenBase {};
const Template Splash{"Splash", [](Object& root) { root.Add<SplashScreen>(); }};

class KvAppTest : public testing::Test {
 protected:
  KvAppTest() { Prepare(); }

  void Prepare() {
    auto& scenes = System<Scenes>();
    scenes.Register("Start", [](Object&) {});
    scenes.Register("Game", [](Object&) {});
    scenes.Register("Other", [](Object&) {});
    System<KvModules>().Rows = {Make<'A'>, Make<'B'>, Make<'C'>};
  }

  void Initialize(std::string firstScene = "Game") {
    KvApp::Initialize({.GameFirstScene = std::move(firstScene)}, &Splash, nullptr, [](KvAppLifecycleManager& manager) {
      manager.ModuleProgressEvent.Listen(manager,
                                         [](float progress) { diary().Write(fmt::format("{:.2f}", progress)); });
    });
  }
  void Start() {
    Initialize();
    stage.PassUntil([] { return System<Scenes>().IsLoaded("Game"); });
  }
  static Diary& diary() { return System<Diary>(); }
  static bool ShowsSplash() { return System<Scenes>().FindFirst<SplashScreen>(); }

  Testing::Stage stage;
};

TEST_F(KvAppTest, ModulesAreNotifiedInOrderAndInReverse) {
  Start();
  EXPECT_EQ(diary().Take(), "0.00 +A 0.33 +B 0.67 +C 1.00");

  KvApp::EngineEventProxy().PauseEvent.Listen(KvApp::RoutineManager(),
                                              [](bool paused) { diary().Write(paused ? "paused" : "back"); });
  KvApp::EngineEventProxy().ShutdownEvent.Listen(KvApp::RoutineManager(), [] { diary().Write("quit"); });
  auto& app = System<AppEvents>();
  app.LostFocus();
  app.Paused();
  EXPECT_EQ(diary().Take(), "blurC blurB blurA pauseC pauseB pauseA paused");
  app.Resumed();
  app.GotFocus();
  EXPECT_EQ(diary().Take(), "resumeA resumeB resumeC back focusA focusB focusC");
  KvApp::ForcePersist();
  app.Quitting();
  EXPECT_EQ(diary().Take(), "saveA saveB saveC quit -C -B -A");
}

TEST_F(KvAppTest, AModuleThatFailsStopsNothing) {
  diary().IsBFaulty = true;
  for (int i = 0; i < 4; ++i) stage.ExpectLog("B fails");
  Start();
  EXPECT_EQ(diary().Take(), "0.00 +A 0.33 0.67 +C 1.00");
  System<AppEvents>().Paused();
  KvApp::ForcePersist();
  KvApp::Shutdown();
  EXPECT_EQ(diary().Take(), "pauseC pauseA saveA saveC -C -A");
}

TEST_F(KvAppTest, ScreenSizeListenersSurviveAShutdown) {
  int changes = 0;
  const Subscription counting = KvApp::ScreenSizeChangedEvent().Listen([&] { ++changes; });
  Start();
  KvApp::Shutdown();
  stage.Pass(0.1);
  changes = 0;
  KvApp::ForceScreenResizeEvent();
  stage.Pass(0.1);
  EXPECT_EQ(changes, 1);
}

TEST_F(KvAppTest, StartUpReportsItsProgressAndWaitsForEachModuleBehindTheSplash) {
  std::vector<float> progress;
  const auto listening = KvApp::InitializationProgressEvent().Listen([&](float now) { progress.push_back(now); });
  diary().IsBReady = false;
  Initialize();
  stage.Pass(30, 0.1);
  EXPECT_EQ(diary().Take(), "0.00 +A 0.33 +B");
  EXPECT_TRUE(ShowsSplash());

  stage.ExpectLog("[KvApp] Already initialized. Should not initialize again!");
  Initialize();
  progress.pop_back();

  diary().IsBReady = true;
  stage.PassUntil([] { return System<Scenes>().IsLoaded("Game"); });
  stage.Pass(0.1);
  EXPECT_FALSE(ShowsSplash());
  EXPECT_TRUE(KvApp::IsInitialized());
  const std::vector<float> expected{0, 0.05f, 0.1f, 0.15f, 0.2f, 0.2f, 0.2f + 0.7f / 3, 0.2f + 1.4f / 3, 0.9f, 1};
  ASSERT_EQ(progress.size(), expected.size());
  for (size_t i = 0; i < expected.size(); ++i) EXPECT_NEAR(progress[i], expected[i], 1e-5) << i;

  stage.ExpectLog("[KvApp] Already initialized. Should not initialize again!");
  Initialize("Other");
  stage.Pass(0.1);
  EXPECT_TRUE(System<Scenes>().IsLoaded("Game"));
  EXPECT_EQ(progress.back(), 0);
}

TEST_F(KvAppTest, AFailedBackendCheckIsReportedAndRetried) {
  using enum Vendors::DependencyStatus;
  System<Vendors::Dependencies>().Results = {UnavailableUpdating, UnavailableMissing};
  int failures = 0;
  const auto listening = KvBackend::DependencyCheckFailed().Listen([&] { ++failures; });
  stage.ExpectLog("Could not resolve all Backend dependencies. Dependency Status: UnavailableUpdating");
  stage.ExpectLog("Could not resolve all Backend dependencies. Dependency Status: UnavailableMissing");
  Initialize();
  stage.Pass(1);
  EXPECT_EQ(failures, 1);
  EXPECT_EQ(diary().Take(), "");
  stage.PassUntil([] { return System<Scenes>().IsLoaded("Game"); });
  EXPECT_EQ(failures, 2);
}

TEST_F(KvAppTest, ARelaunchStartsTheSameModulesAgain) {
  Start();
  diary().Take();
  KvApp::Reset();
  stage.PassUntil([] { return System<Scenes>().IsLoaded("Start"); });
  EXPECT_FALSE(KvApp::IsInitialized());
  int reports = 0;
  const auto listening = KvApp::InitializationProgressEvent().Listen([&] { ++reports; });
  Start();
  EXPECT_EQ(diary().Take(), "-C -B -A 0.00 +A 0.33 +B 0.67 +C 1.00");
  EXPECT_EQ(reports, 10);
}

TEST_F(KvAppTest, WithoutANameTheSecondSceneIsTheFirstOfTheGame) {
  Initialize("");
  stage.PassUntil([] { return System<Scenes>().IsLoaded("Game"); });
}

// The game's stored data over several of its versions.
class Versions final : public IFixturesProvider {
 public:
  explicit Versions(int target) : targetVersion(target) {}
  int TargetVersion() const override { return targetVersion; }
  Fixtures GetFixturesByVersion() override {
    Fixtures fixtures;
    for (int version = 1; version <= 5; ++version)
      fixtures[version] = [this, version] {
        if (version == Faulty) throw std::runtime_error("The table is locked");
        Ran.push_back(version);
      };
    return fixtures;
  }

  std::vector<int> Ran;
  int Faulty = 0;

 private:
  int targetVersion;
};

class StoredData : public KvAppTest {
 protected:
  std::vector<int> StartVersion(int target, int faulty = 0) {
    if (std::exchange(hasStarted, true)) {
      stage.Restart();
      Prepare();
    }
    const auto game = std::make_shared<Versions>(target);
    game->Faulty = faulty;
    KvApp::Initialize({.GameFirstScene = "Game", .GameFixturesProvider = game});
    stage.PassUntil([] { return System<Scenes>().IsLoaded("Game"); });
    return game->Ran;
  }
  static int StoredVersion() { return KvPlayerPrefs::Get("GameFixVersion", -1); }

  bool hasStarted = false;
};

TEST_F(StoredData, IsBroughtUpToDateOnce) {
  EXPECT_EQ(StartVersion(2), std::vector<int>()) << "new data is up to date";
  EXPECT_TRUE(exists(stage.DataFolder() / "KvDatabase.db"));
  EXPECT_EQ(StoredVersion(), 2);
  EXPECT_EQ(KvPlayerPrefs::Get("KvFixVersion", 0), 1);
  const DateTime created = KvPlayerPrefs::Get("kv_creation_date", DateTime());
  EXPECT_EQ(created, System<Clock>().LocalNow().Date());

  stage.Pass(3 * 24 * 3600, 3600);
  stage.ExpectLog("Error executing fixture for version 4 of Game. Error: ");
  EXPECT_EQ(StartVersion(5, 4), std::vector<int>{3});
  EXPECT_EQ(StoredVersion(), 3);
  EXPECT_EQ(StartVersion(5), (std::vector<int>{4, 5}));
  EXPECT_EQ(StartVersion(1), std::vector<int>()) << "an older game leaves newer data alone";
  EXPECT_EQ(StoredVersion(), 5);
  EXPECT_EQ(KvPlayerPrefs::Get("kv_creation_date", DateTime()), created);
}

TEST_F(StoredData, OfAnInstallationWithoutADateCountsAsOlderThanAll) {
  StartVersion(1);
  KvPlayerPrefs::Set("KvFixVersion", 0);
  KvPlayerPrefs::DeleteValue("kv_creation_date");
  StartVersion(1);
  EXPECT_EQ(KvPlayerPrefs::Get("kv_creation_date", System<Clock>().LocalNow()), DateTime());
}

}  // namespace
}  // namespace KvKit
