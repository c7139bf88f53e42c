#include <deque>
#include <fmt/ranges.h>
#include <gtest/gtest.h>

#include "engine/core/AppEvents.h"
#include "engine/data/Random.h"
#include "framework/core/app/KvApp.h"
#include "framework/services/identity/IAuthProvider.h"
#include "framework/services/login/IKvLogin.h"
#include "game/Gavelon.h"
#include "game/core/constants/SceneNameConstants.h"
#include "testing/GameStage.h"
#include "vendors/facebook/ScriptedFacebook.h"

namespace Gavelon {
namespace {

// Somebody with an account buys a new phone. They only ever tap "Continue with Facebook", and the OK of a message,
// whatever the network, Facebook and the operating system do. The seed chooses all of it.
class FacebookPlayer {
 public:
  explicit FacebookPlayer(int seed) : random(static_cast<std::uint64_t>(seed)) {
    stage.AllowAnyLog();
    stage.PlayToLobby();
    stage.Credit("trophies", 400);  // or each login would begin with the tutorial
    EXPECT_TRUE(stage.Await(KvApp::Login().Login(Providers::Facebook)).Success);
    account = KvApp::Auth().GetGameUserId();
    KvApp::Auth().LogoutGameUser();
    KvApp::Auth().LogoutCrossUser();
    Facebook().LogOut();
    Kill();
  }

  void Play(int actions) {
    using Player = FacebookPlayer;
    static constexpr void (Player::* habits[])() = {
        &Player::Tap,        &Player::Tap,   &Player::Tap,   &Player::LoseFacebook, &Player::LoseTheNetwork,
        &Player::EndTrouble, &Player::Leave, &Player::Leave, &Player::Kill};
    for (int i = 0; i < actions && !testing::Test::HasFailure(); ++i) {
      (this->*random.Pick(habits))();
      CheckAccount();
    }
    EndTrouble();
    Kill();
    for (int i = 0; i < 60 && !IsInLobby(); ++i) Tap();
    EXPECT_TRUE(IsInLobby()) << Describe();
    EXPECT_EQ(KvApp::Auth().GetGameUserId(), account) << Describe();
  }

 private:
  void Note(std::string event) {
    history.push_back(std::move(event));
    if (history.size() > 20) history.pop_front();
  }

  // A short wait ends within a login, a long one after its last time-out.
  void Pass() {
    const double seconds = random.Chance(0.7f) ? random.Float(0, 0.3f) : random.Float(0, 40);
    stage.Pass(seconds, seconds > 1 ? 0.25 : 1.0 / 60);
  }

  void Tap() {
    for (const char* button : {"Ok", "FacebookLoginButton"}) {
      if (!stage.Find(button) || !stage.CanTap(button)) continue;
      Note(std::string("taps ") + button);
      stage.Tap(button);
    }
    Pass();
  }

  void LoseTheNetwork() {
    static constexpr const char* calls[] = {"*", "/users", "/facebook/login", "/custom", "/game-login", "/renew"};
    static constexpr const char* failures[] = {"drop",
                                               "delay=40",
                                               "malformed",
                                               "status=503 times=5",
                                               "status=401 times=3",
                                               "status=403",
                                               "status=404",
                                               "status=410",
                                               R"(status=401 body={"type": "errors/40100"})",
                                               "status=200 always body=<html>Welcome to our hotel</html>"};
    const bool isForgotten = random.Chance(0.1f);
    const std::string trouble = isForgotten ? R"(/default/renew status=410 body={"type": "errors/41000"})"
                                            : fmt::format("{} {}", random.Pick(calls), random.Pick(failures));
    Note("has a bad network: " + trouble);
    stage.Services.Add(LocalServices::ParseTrouble(trouble));
  }

  // The game asks Facebook when it gets the focus back. Only the last error ends the session.
  void LoseFacebook() {
    static constexpr const char* errors[] = {"", "<html>Welcome to our hotel</html>", R"({"error": {"code": 2}})",
                                             R"({"error": {"code": 190}})"};
    Facebook().GraphError = "There was a problem";
    Facebook().GraphErrorBody = random.Pick(errors);
    Note("hears from Facebook: " + Facebook().GraphErrorBody);
    Leave();
  }

  void EndTrouble() {
    Note("is out of trouble");
    stage.Services.ClearTrouble();
    Facebook().GraphError = Facebook().GraphErrorBody = "";
  }

  void Leave() {
    static constexpr int absences[] = {2, 7200, 6'000'000};
    const int seconds = random.Pick(absences);
    Note(fmt::format("leaves the game for {} s", seconds));
    auto& events = System<AppEvents>();
    events.LostFocus();
    events.Paused();
    System<Clock>().SetUtcNow(System<Clock>().UtcNow() + TimeSpan::FromSeconds(seconds));
    events.Resumed();
    events.GotFocus();
    Pass();
  }

  void Kill() {
    Note("kills the game");
    stage.Kill();
    stage.Pass(random.Float(3, 6), 0.25);
  }

  // The game user is the player's own account, or missing while a login is needed. Only then may the login screen show.
  void CheckAccount() {
    const std::string user = KvApp::IsInitialized() ? KvApp::Auth().GetGameUserId() : "";
    EXPECT_TRUE(user.empty() || user == account) << Describe();
    EXPECT_TRUE(user.empty() || !stage.Find("PlayAsGuest") || !stage.CanTap("PlayAsGuest")) << Describe();
  }

  std::string Describe() const {
    return fmt::format("The player\n  {}\nThe screen shows: {}", fmt::join(history, "\n  "),
                       fmt::join(stage.Texts(), " | "));
  }

  static bool IsInLobby() { return System<Scenes>().IsLoaded(SceneNameConstants::Lobby); }
  static Vendors::ScriptedFacebook& Facebook() {
    return static_cast<Vendors::ScriptedFacebook&>(System<Vendors::IFacebook>());
  }

  Random random;
  Testing::GameStage stage{Testing::StartAt::FirstFrame};
  std::string account;
  std::deque<std::string> history;
};

TEST(FacebookPlayers, KeepTheirAccountOnTheWorstOfNetworks) {
  for (int seed = 1; seed <= 3 && !HasFailure(); ++seed) {
    SCOPED_TRACE(seed);
    FacebookPlayer(seed).Play(30);
  }
}

}  // namespace
}  // namespace Gavelon
