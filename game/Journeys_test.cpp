#include <gtest/gtest.h>
#include <optional>

#include "engine/assets/RemoteContent.h"
#include "engine/net/CurlHttp.h"
#include "engine/net/InProcessHttp.h"
#include "engine/ui/Label.h"
#include "framework/core/app/KvApp.h"
#include "framework/core/persistence/KvPlayerPrefs.h"
#include "framework/services/identity/IAuthProvider.h"
#include "game/core/api/Endpoints.h"
#include "game/core/constants/PlayerPrefsConstants.h"
#include "game/core/constants/SceneNameConstants.h"
#include "game/scenes.h"
#include "localservices/Loopback.h"
#include "testing/Stage.h"

namespace Gavelon {
namespace {

// The whole game as a player has it, from the first frame on, in one start after the other on the same device.
class Journey : public testing::Test {
 protected:
  // The services answer in this process, or over real sockets.
  virtual void Connect() {
    stage.Runtime().Provide<IHttp, InProcessHttp>([this](const HttpRequest& request) {
      if (request.Url.ends_with("/profile")) ++profiles;
      return services.Handle(request);
    });
  }
  virtual void PassUntil(const std::function<bool()>& condition, double limit = 30) {
    stage.PassUntil(condition, limit);
  }

  void Start() {
    if (std::exchange(hasStarted, true)) stage.Restart();
    Connect();
    System<RemoteContent>().MissingBytes = missingBytes;
    RegisterScenes();
    KvApp::LaunchApp();
  }

  void PassUntilShown(std::string_view text) {
    PassUntil([&] { return stage.Has(text); });
    stage.Pass(0.5);  // until it stands still
  }

  // Through the questions that a new player is asked.
  void BecomeAGuest() {
    PassUntilShown("Your privacy");
    stage.Tap("Accept");
    PassUntilShown("Welcome to the auction");
    stage.Tap("PlayAsGuest");
  }

  // The player's name, once they are in the lobby.
  std::string ArriveInLobby() {
    PassUntil([] { return System<Scenes>().IsLoaded(SceneNameConstants::Lobby); });
    PassUntil([&] { return stage.Get<Label>("SoftCurrency/Amount").Text() == "1000"; });
    return stage.Get<Label>("Player/Title").Text();
  }

  Testing::Stage stage;
  LocalServices::Services services{{.Now = [] { return System<Clock>().UtcNow(); }}};
  std::int64_t missingBytes = 0;
  int profiles = 0;  // asked for, or changed
  bool hasStarted = false;
};

TEST_F(Journey, ANewPlayerArrivesInTheLobbyAndComesStraightBack) {
  Start();
  BecomeAGuest();
  const std::string name = ArriveInLobby();
  EXPECT_EQ(name, "Player" + KvApp::Auth().GetGameUserId().substr(0, 4));
  EXPECT_EQ(KvPlayerPrefs::Get(PlayerPrefsConstants::SESSION_COUNTER, 0), 1);

  Start();
  EXPECT_EQ(ArriveInLobby(), name);
  EXPECT_EQ(profiles, 1);
  EXPECT_EQ(KvPlayerPrefs::Get(PlayerPrefsConstants::SESSION_COUNTER, 0), 2);
}

TEST_F(Journey, AServerThatStopsLetsThePlayerInWhenItIsBack) {
  Start();
  BecomeAGuest();
  const std::string name = ArriveInLobby();

  services.Add({.Path = "/cratewyn/*", .Times = LocalServices::Trouble::Always, .Drop = true});
  for (int i = 0; i < 4; ++i) stage.ExpectLog("Request Failure!");
  Start();
  PassUntilShown("Cod.0002 - We lost the connection.");
  stage.Pass(5);
  services.ClearTrouble();
  EXPECT_EQ(ArriveInLobby(), name);
}

TEST_F(Journey, MissingContentIsDownloadedBeforeTheGameGoesOn) {
  missingBytes = 13'107'200;
  Start();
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
  void Connect() override {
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
  Start();
  BecomeAGuest();
  const std::string name = ArriveInLobby();
  Start();
  EXPECT_EQ(ArriveInLobby(), name);
}

TEST_F(JourneyOverSockets, AMaintenanceLetsThePlayerInWhenItIsOver) {
  Start();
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
