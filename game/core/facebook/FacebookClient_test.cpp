#include "game/core/facebook/FacebookClient.h"

#include <gtest/gtest.h>

#include "framework/core/analytics/KvAnalytics.h"
#include "framework/core/app/KvApp.h"
#include "framework/core/logging/KvException.h"
#include "framework/core/signals/SignalDispatcher.h"
#include "framework/services/login/KvLogin.h"
#include "framework/services/login/KvSocial.h"
#include "game/core/api/GameApiClient.h"
#include "testing/GameStage.h"
#include "vendors/StandIns.h"

namespace Gavelon {
namespace {

struct NoCloudSaves final : ICloudSaveUser {
  void SetUserId(const std::string&) override {}
};

class FacebookClientTest : public testing::Test {
 protected:
  FacebookClientTest() {
    stage.GetService<SignalDispatcher>().AddListener<FacebookLogout>(
        stage.GetService<GameApiClient>(), [this](const FacebookLogout& signal) { logouts.push_back(signal.success); });
  }

  static IKvLogin& ProvideLogin(Runtime& runtime) {
    Vendors::ProvideStandIns();
    auto& analytics = runtime.Provide<SocialAnalytics>(KvAnalytics::Instance());
    auto& network = runtime.Provide<ISocialNetwork, KvSocial>(analytics);
    auto& apple = runtime.Provide<EngineSignInWithApple>(System<Vendors::IAppleSignIn>());
    auto& saves = runtime.Provide<NoCloudSaves>();
    auto& login = runtime.Provide<IKvLogin, KvLogin>(KvApp::Auth(), network, saves, analytics, apple);
    login.Initialize();
    return login;
  }

  Testing::GameStage stage;
  IKvLogin& login = ProvideLogin(stage.Runtime());
  FacebookClient facebook{stage.GetService<SignalDispatcher>()};
  std::vector<bool> logouts;
};

TEST_F(FacebookClientTest, ALoginEndsOnlyWithItsOwnResult) {
  EXPECT_EQ(facebook.GetUserName(), "");
  const Task<bool> running = facebook.Login();
  stage.ExpectLog("There is already a login process running");
  EXPECT_FALSE(stage.Await(facebook.Login()));
  login.OnLogin({.Success = false, .Provider = Providers::Apple});
  EXPECT_TRUE(stage.Await(running));

  EXPECT_TRUE(facebook.IsLoggedIn());
  EXPECT_EQ(facebook.GetUserName(), "Mara Lindqvist");
  EXPECT_EQ(stage.Await(facebook.FetchUserData())->Id, "1041970");
  EXPECT_EQ(stage.Await(facebook.GetAllFriends())->size(), 3);
}

TEST_F(FacebookClientTest, FailuresLeaveTheNextTryFree) {
  auto& world = static_cast<Vendors::ScriptedFacebook&>(System<Vendors::IFacebook>());
  world.CancelsDialogs = true;
  EXPECT_FALSE(stage.Await(facebook.Login()));
  world.CancelsDialogs = false;
  EXPECT_TRUE(stage.Await(facebook.Login()));
}

TEST_F(FacebookClientTest, ALogoutIsAnnouncedOnceAndThrowsWhenItFails) {
  stage.Await(facebook.Login());
  const Task<> first = facebook.Logout();
  const Task<> second = facebook.Logout();
  stage.Await(first);
  stage.Await(second);
  EXPECT_FALSE(facebook.IsLoggedIn());
  stage.ExpectLog("Cannot logout from Facebook");
  EXPECT_THROW(stage.Await(facebook.Logout()), KvException);
  EXPECT_EQ(logouts, (std::vector{true, false}));
}

}  // namespace
}  // namespace Gavelon
