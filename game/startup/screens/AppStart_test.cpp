#include <algorithm>
#include <gtest/gtest.h>

#include "engine/assets/RemoteContent.h"
#include "engine/net/InProcessHttp.h"
#include "engine/ui/Slider.h"
#include "framework/core/app/KvApp.h"
#include "framework/core/signals/GameServices.h"
#include "framework/services/consent/IPrivacyPolicy.h"
#include "framework/services/identity/IAuthProvider.h"
#include "framework/services/localization/Localization.h"
#include "framework/services/login/IKvLogin.h"
#include "framework/services/remoteconfig/KvRemoteConfig.h"
#include "game/core/constants/SceneNameConstants.h"
#include "game/core/router/RouterService.h"
#include "game/core/screens/TitleScreen.h"
#include "game/scenes.h"
#include "game/startup/screens/PopUpUI.h"
#include "game/startup/screens/SplashLoadingScreen.h"
#include "localservices/Services.h"
#include "testing/GameStage.h"
#include "vendors/analytics/AnalyticsSink.h"
#include "vendors/backend/Dependencies.h"

namespace Gavelon {
namespace {

// The game from its first frame until it has loaded what it needs. It uses the local services.
class AppStart : public testing::Test {
 protected:
  void Start() {
    if (std::exchange(hasStarted, true)) stage.Restart();
    stage.Runtime()
        .Provide<IHttp, InProcessHttp>([this](const HttpRequest& request) {
          requests.push_back(request);
          return services.Handle(request);
        })
        .Latency = latency;
    RegisterScenes();
    KvApp::LaunchApp();
  }
  // When the player has accepted.
  double Accept() {
    stage.PassUntilShown("Your privacy");
    stage.Pass(1);
    stage.Tap("Accept");
    return System<Clock>().RealTime();
  }
  static bool IsInTheGame() { return System<Scenes>().IsLoaded(RouterService::SceneName); }

  std::vector<HttpRequest> Sent(std::string_view path) const {
    std::vector<HttpRequest> found;
    for (const HttpRequest& request : requests)
      if (request.Url.ends_with(path)) found.push_back(request);
    return found;
  }

  Testing::Stage stage;
  LocalServices::Services services{{.Now = [] { return System<Clock>().UtcNow(); }}};
  std::vector<HttpRequest> requests;  // of all starts
  double latency = 0;
  bool hasStarted = false;
};

TEST_F(AppStart, WaitsForDatabasesThatCannotBeOpenedAndSaysSo) {
  stage.AllowLog(".db: unable to open database file");
  for (const char* name : {"KvDatabase.db", "ClientPersistence.db"}) {
    const auto file = stage.DataFolder() / name;
    remove(file);
    create_directory(file);
    Start();
    stage.PassUntilShown("Your saved game can't be opened");
    stage.Pass(10, 0.1);
    EXPECT_FALSE(stage.Has("Your privacy"));
    remove(file);
    stage.PassUntilShown("Your privacy");
  }
}

TEST_F(AppStart, AsksANewPlayerOnceAndThenOpensTheGame) {
  Start();
  stage.Pass(60, 0.1);
  EXPECT_TRUE(System<Scenes>().FindFirst<SplashLoadingScreen>());
  EXPECT_TRUE(stage.Has("Your privacy"));
  EXPECT_TRUE(requests.empty()) << "nothing is sent before the answer";
  stage.Tap("Accept");
  stage.PassUntil(IsInTheGame);
  stage.Pass(1);
  EXPECT_FALSE(System<Scenes>().FindFirst<SplashLoadingScreen>());
  EXPECT_EQ(Sent("/remote-values").size(), 1);
  const auto& reports = System<Vendors::AnalyticsSinks>().Backend.Records();
  const auto sound = std::ranges::find(reports, "sound_state", &Vendors::AnalyticsRecord::Name);
  ASSERT_NE(sound, reports.end());
  EXPECT_EQ(sound->Values, (Vendors::AnalyticsValues{{"value", "100-musicsfx_off-speaker-app"}}));

  Start();
  stage.PassUntil(IsInTheGame, 2);
  EXPECT_TRUE(KvApp::PrivacyPolicy().HasConsented());

  KvApp::Reset();
  stage.Pass(0.1);
  EXPECT_FALSE(IsInTheGame());
  stage.PassUntil(IsInTheGame, 2);
}

TEST_F(AppStart, ContinuesWhenTheDownloadSizeIsUnknown) {
  Start();
  System<RemoteContent>().SizeFailure = "No connection";
  stage.ExpectLog("No connection");
  Accept();
  stage.PassUntil(IsInTheGame);
}

TEST_F(AppStart, ShowsABackendErrorAndRetries) {
  System<Vendors::Dependencies>().Results = {Vendors::DependencyStatus::UnavailableUpdating};
  stage.ExpectLog("Could not resolve all Backend dependencies");
  Start();
  stage.PassUntilShown("Please check your internet", 2);
  stage.Pass(1);
  const Slider& progress = stage.Get<Slider>("Splash/Progress");
  const float before = progress.Value();
  EXPECT_NEAR(before, 0.04f, 0.02);
  stage.Pass(1);
  EXPECT_GT(progress.Value(), before) << "a bar that stands still looks like a game that hangs";
  Accept();
  stage.PassUntil(IsInTheGame);
}

TEST_F(AppStart, OneBarInOnePlaceGrowsFromTheSplashToTheLobby) {
  latency = 0.1;
  Start();
  Accept();
  const Rect place = stage.Get<Slider>("LoadingIndicator/Progress").Bounds();
  float shown = 0;
  const auto watchUntil = [&](const auto& isDone) {
    stage.PassUntil([&] {
      if (isDone()) return true;
      const Slider& bar = stage.Get<Slider>("LoadingIndicator/Progress");
      EXPECT_EQ(bar.Bounds(), place);
      EXPECT_GE(bar.Value(), shown);
      shown = bar.Value();
      return false;
    });
  };
  watchUntil([&] { return stage.Find("PlayAsGuest"); });
  stage.Tap("PlayAsGuest");
  watchUntil([] { return System<Scenes>().IsLoaded(SceneNameConstants::Lobby); });
  EXPECT_EQ(shown, 1);

  GameServices::GetService<RouterService>().OpenRouter(RoutingSource::ResultSend);
  stage.PassUntil(IsInTheGame);
  EXPECT_NEAR(stage.Get<Slider>("LoadingIndicator/Progress").Value(), 0.3f, 0.2f) << "neither empty nor still full";
}

TEST_F(AppStart, PanelsStayBelowTheYard) {
  const auto expectBelowTheYard = [&](std::string_view widget) {
    for (const int height : {640, 840})
      for (const char* language : {"ru", "ja", "en"}) {
        Localization::SetCurrentLanguage(language);
        stage.ResizeScreen(360, height);
        stage.Pass(1);
        EXPECT_LE(stage.Get<Widget>(widget).Bounds().Top(), System<Display>().Size.y / 2 - YardBelowMiddle)
            << widget << " in " << language << " at 360 x " << height;
      }
  };
  Start();
  System<RemoteContent>().MissingBytes = 13'107'200;
  stage.PassUntilShown("Your privacy");
  expectBelowTheYard("Popup/Header");
  Accept();
  stage.PassUntilShown("Download content");
  expectBelowTheYard("Popup/Header");
  stage.Tap("Ok");
  stage.PassUntilShown("Play as guest");
  expectBelowTheYard("SocialLogin/Header");
  OpenConnectionErrorPopup("Cod.0001:PawnShopScreenFail - ");
  expectBelowTheYard("Popup/Header");
}

TEST_F(AppStart, TheAttributionServiceLearnsWhichAppThisIs) {
  setenv("attributionKey", "key of the app", 1);
  Start();
  stage.Pass(2);
  unsetenv("attributionKey");
  EXPECT_EQ(System<Vendors::AnalyticsSinks>().Attribution.Key, "key of the app");
}

TEST_F(AppStart, ATouchSkipsThePublishersName) {
  Start();
  stage.PassUntilShown("Lotreign");
  stage.Pass(0.1);
  System<Input>().PointerDown({540, 960});
  System<Input>().PointerUp({540, 960});  // before the next frame
  stage.Pass(0.1);
  EXPECT_FALSE(stage.Has("Lotreign"));
  EXPECT_TRUE(System<Scenes>().FindFirst<SplashLoadingScreen>());
}

TEST_F(AppStart, AGuestStaysAndRegistersForNotificationsOnce) {
  Start();
  Accept();
  stage.PassUntil(IsInTheGame);
  KvApp::Login().Login(Providers::Backend);
  stage.Pass(1);
  const std::string guest = KvApp::Auth().GetGameUserId();
  EXPECT_NE(guest, "");

  stage.ExpectLog("This user has no profile yet");
  Testing::GameStage::SkipTutorial();
  Start();
  stage.PassUntil(IsInTheGame);
  stage.Pass(1);
  EXPECT_EQ(KvApp::Auth().GetGameUserId(), guest);
  const auto registrations = Sent("/push/v2/user/me/register-token");
  ASSERT_EQ(registrations.size(), 1);
  std::string headers;
  for (const HttpHeader& header : registrations[0].Headers) headers += header.Name + " ";
  EXPECT_EQ(headers, "Content-Type Accept X-Corvane-Bundle-Id X-Ondrel-Auth-Migrated X-Corvane-Game-User-Id-Token ");
}

TEST_F(AppStart, StartsWithoutAServerOnTheShippedDefaults) {
  latency = 1000;
  Start();
  const double answered = Accept();
  stage.PassUntil(IsInTheGame, 30);
  EXPECT_NEAR(System<Clock>().RealTime() - answered, KvRemoteConfig::TIMEOUT_LIMIT, 1);
  EXPECT_EQ(KvApp::RemoteConfig().GetValue<std::string>("GameServerGroup"), "DEFAULT");
}

}  // namespace
}  // namespace Gavelon
