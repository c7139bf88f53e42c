#include <gtest/gtest.h>
#include <optional>

#include "engine/assets/RemoteContent.h"
#include "engine/net/CurlHttp.h"
#include "engine/ui/Label.h"
#include "framework/core/app/KvApp.h"
#include "framework/core/persistence/KvPlayerPrefs.h"
#include "framework/services/identity/IAuthProvider.h"
#include "game/core/api/Endpoints.h"
#include "game/core/constants/PlayerPrefsConstants.h"
#include "game/core/constants/SceneNameConstants.h"
#include "game/core/router/RouterService.h"
#include "localservices/Loopback.h"
#include "testing/GameStage.h"

namespace Gavelon {
namespace {

// Plays the whole game from its first frame, over several starts on the same device.
class Journey : public testing::Test {
 protected:
  virtual void PassUntil(const std::function<bool()>& condition, double limit = 30) {
    stage.PassUntil(condition, limit);
  }

  void PassUntilShown(std::string_view text) {
    PassUntil([&] { return stage.Has(text); });
    stage.Pass(0.5);  // until it stands still
  }

  // Passes a new player's consent popup and login screen.
  void BecomeAGuest() {
    PassUntilShown("Your privacy");
    stage.Tap("Accept");
    PassUntilShown("Welcome to the auction");
    stage.Tap("PlayAsGuest");
    stage.SkipTutorial();
  }

  // The player's name, once they are in the lobby.
  std::string ArriveInLobby() {
    PassUntil([] { return System<Scenes>().IsLoaded(SceneNameConstants::Lobby); });
    PassUntil([&] { return stage.Get<Label>("SoftCurrency/Amount").Text() == "2000"; });
    return stage.Get<Label>("Player/Name").Text();
  }

  Testing::GameStage stage{Testing::StartAt::FirstFrame};
};

TEST_F(Journey, ANewPlayerArrivesInTheLobbyAndComesStraightBack) {
  BecomeAGuest();
  const std::string name = ArriveInLobby();
  EXPECT_EQ(name, "Player" + KvApp::Auth().GetGameUserId().substr(0, 4));
  EXPECT_EQ(KvPlayerPrefs::Get(PlayerPrefsConstants::SESSION_COUNTER, 0), 1);

  stage.Restart();
  EXPECT_EQ(ArriveInLobby(), name);
  EXPECT_EQ(stage.Http.Count("POST", "/profile"), 1);
  EXPECT_EQ(KvPlayerPrefs::Get(PlayerPrefsConstants::SESSION_COUNTER, 0), 2);
}

// Each start is killed one frame later than the one before, until one gets through.
TEST_F(Journey, AGuestWhoIsKilledInAnyFrameOfLoadingArrivesWithTheSameAccount) {
  BecomeAGuest();
  stage.PassUntil([&] { return stage.Http.Count("POST", "/profile"); });
  const std::string guest = KvApp::Auth().GetGameUserId();
  stage.Http.Latency = 0.05;  // some kills come while a request is under way
  for (int frames = 0; !System<Scenes>().IsLoaded(SceneNameConstants::Lobby); ++frames) {
    ASSERT_LT(frames, 120);
    stage.Kill();
    stage.PassUntil([] { return System<Scenes>().IsLoaded(RouterService::SceneName); });
    stage.Pass(frames / 60.0);
  }
  EXPECT_EQ(ArriveInLobby(), "Player" + guest.substr(0, 4));
  EXPECT_EQ(stage.Http.Count("POST", "/anonymous"), 1);
}

TEST_F(Journey, AServerThatStopsLetsThePlayerInWhenItIsBack) {
  BecomeAGuest();
  const std::string name = ArriveInLobby();

  stage.Services.Add({.Path = "/cratewyn/*", .Times = LocalServices::Trouble::Always, .Drop = true});
  for (int i = 0; i < 4; ++i) stage.ExpectLog("Request Failure!");
  stage.Restart();
  PassUntilShown("Cod.0002 - We lost the connection.");
  stage.Pass(5);
  stage.Services.ClearTrouble();
  EXPECT_EQ(ArriveInLobby(), name);
}

TEST_F(Journey, WhoComesBackOnAnotherDayGetsItsEventsAndOffers) {
  stage.PlayToLobby();
  const auto loadsAfter = [&](double hours) {
    stage.Http.Requests.clear();
    System<AppEvents>().Paused();
    System<Clock>().Sleep(TimeSpan::FromHours(hours));
    System<AppEvents>().Resumed();
    stage.Pass(1);
    stage.PlayToLobby();
    return stage.Http.Count("GET", "/configs");
  };
  EXPECT_EQ(loadsAfter(0.1), 0);
  EXPECT_EQ(loadsAfter(24), 1);
  EXPECT_EQ(loadsAfter(0.1), 0);
}

TEST_F(Journey, AShortAbsenceOverMidnightReloadsNothing) {
  stage.PlayToLobby();
  const DateTime now = System<Clock>().UtcNow();
  System<Clock>().Sleep(now.Date() + TimeSpan::FromHours(23.95) - now);
  stage.Pass(1);
  stage.Http.Requests.clear();
  System<AppEvents>().Paused();
  System<Clock>().Sleep(TimeSpan::FromHours(0.1));
  System<AppEvents>().Resumed();
  stage.Pass(2);
  EXPECT_EQ(stage.Http.Count("GET", "/configs"), 0) << "a purchase may be under way";
}

TEST_F(Journey, MissingContentIsDownloadedBeforeTheGameGoesOn) {
  System<RemoteContent>().MissingBytes = 13'107'200;
  PassUntilShown("Your privacy");
  stage.Tap("Accept");
  PassUntilShown("The game needs to download 12.5 MB");
  System<RemoteContent>().FailNext(0.37, "The connection was lost");
  stage.Tap("Ok");
  PassUntilShown("The download didn't finish.");
  stage.Tap("Ok");
  PassUntilShown("Welcome to the auction");
  EXPECT_EQ(KvPlayerPrefs::Get(PlayerPrefsConstants::SESSION_COUNTER, 0), 1);
}

class JourneyOverSockets : public Journey {
 protected:
  JourneyOverSockets() { Connect(); }

  // Replaces the stage's network, before the first frame of a start.
  void Connect() {
    http = &stage.Runtime().Provide<IHttp, CurlHttp>();
    ConnectTo(loopback.Address());
  }
  void PassUntil(const std::function<bool()>& condition, double limit) override {
    stage.PassUntil(
        [&] {
          if (condition()) return true;
          http->WaitForActivity(5);
          return false;
        },
        limit);
  }

  LocalServices::Loopback loopback{{}};
  CurlHttp* http = nullptr;
};

TEST_F(JourneyOverSockets, ANewPlayerArrivesInTheLobbyAndComesStraightBack) {
  BecomeAGuest();
  const std::string name = ArriveInLobby();
  stage.Restart();
  Connect();
  EXPECT_EQ(ArriveInLobby(), name);
}

TEST_F(JourneyOverSockets, AMaintenanceLetsThePlayerInWhenItIsOver) {
  loopback.Add(LocalServices::ParseTrouble("/cratewyn/* maintenance"));
  BecomeAGuest();
  PassUntilShown("We're doing maintenance.");
  loopback.ClearTrouble();
  stage.ExpectLog("This user has no profile yet");
  stage.Tap("Retry");
  ArriveInLobby();
}

}  // namespace
}  // namespace Gavelon
