#include "framework/services/login/KvLogin.h"

#include <fmt/ranges.h>
#include <gtest/gtest.h>

#include "engine/core/Clock.h"
#include "engine/data/EngineStore.h"
#include "engine/net/InProcessHttp.h"
#include "framework/services/identity/KvAuth.h"
#include "framework/services/login/KvSocial.h"
#include "localservices/Services.h"
#include "testing/RecordedAnalytics.h"
#include "testing/Stage.h"
#include "vendors/StandIns.h"

namespace KvKit {
namespace {

class CloudSaves final : public ICloudSaveUser {
 public:
  void SetUserId(const std::string& id) override { userId = id; }
  std::string userId;
};

// The modules of one run of the app.
struct App {
  App() {
    login.OnLogin.Listen(login, [this](const KvLoginResult& result) { RecordEvent("in", result); });
    login.OnLogout.Listen(login, [this](const KvLoginResult& result) { RecordEvent("out", result); });
    login.Initialize();
  }
  void RecordEvent(const char* what, const KvLoginResult& result) {
    EXPECT_EQ(saves.userId, auth->GetGameUserId()) << "whoever hears of a login may ask for its saved games";
    events.push_back(fmt::format("{} {} {}", what, EnumName(result.Provider), result.Success));
  }

  Testing::RecordedAnalytics analytics;
  SocialAnalytics socialAnalytics{analytics};
  CloudSaves saves;
  std::unique_ptr<KvAuth> auth = KvAuthFactory::Create();
  KvSocial social{socialAnalytics};
  EngineSignInWithApple apple{System<Vendors::IAppleSignIn>()};
  KvLogin login{*auth, social, saves, socialAnalytics, apple};
  std::vector<std::string> events;
};

class KvLoginTest : public testing::Test {
 protected:
  void Restart() {
    app.reset();
    Vendors::ProvideStandIns();
    app = std::make_unique<App>();
    stage.Pass(0.2);
  }
  KvLoginResult LogIn(Providers provider) { return stage.Await(app->login.Login(provider)); }
  KvLoginResult LogOut(Providers provider) { return stage.Await(app->login.Logout(provider)); }
  std::string Player() const { return app->auth->GetGameUserId(); }
  static Vendors::ScriptedFacebook& Facebook() {
    return static_cast<Vendors::ScriptedFacebook&>(System<Vendors::IFacebook>());
  }
  static Vendors::ScriptedAppleSignIn& Phone() {
    return static_cast<Vendors::ScriptedAppleSignIn&>(System<Vendors::IAppleSignIn>());
  }
  // The player has changed their password, for example.
  static void EndFacebookSession() {
    Facebook().GraphError = "Session has expired";
    Facebook().GraphErrorBody = R"({"error": {"type": "OAuthException", "code": 190}})";
  }
  bool Logged(std::string_view text) const {
    return std::ranges::any_of(stage.Log(), [&](auto& line) { return line.contains(text); });
  }

  Testing::Stage stage;
  LocalServices::Services services{{.Now = [] { return System<Clock>().UtcNow(); }}};
  InProcessHttp& http = stage.Runtime().Provide<IHttp, InProcessHttp>(
      [this](const HttpRequest& request) { return services.Handle(request); });
  std::unique_ptr<App> app = std::make_unique<App>();
};

TEST_F(KvLoginTest, AGuestWhoLogsInWithFacebookPlaysOn) {
  EXPECT_TRUE(Logged("No need to re-log user."));
  EXPECT_TRUE(LogIn(Providers::Backend).Success);
  stage.Pass(0.1);
  const std::string guest = Player();
  EXPECT_EQ(app->saves.userId, guest);
  EXPECT_TRUE(app->login.IsLoggedInto(Providers::Backend));

  const KvLoginResult login = LogIn(Providers::Facebook);
  stage.Pass(0.2);
  EXPECT_EQ(login.Message, "Login finished successfully. Provider: Facebook");
  EXPECT_EQ(Player(), guest);
  EXPECT_TRUE(app->login.IsLoggedIntoSocial());
  EXPECT_EQ(app->login.LoggedUser()->Name, "Mara Lindqvist");
  EXPECT_EQ(app->analytics.Reports,
            (std::vector<std::string>{"user id := 1041970", "fb_friends_in_app := 3",
                                      "kv_facebook_login fb_action=login fb_name=Mara Lindqvist fb_id=1041970 "
                                      "fb_profile_pic_link= fb_friends_in_app=3"}));
  EXPECT_EQ(app->events, (std::vector<std::string>{"in Backend true", "in Facebook true"}));

  Restart();
  EXPECT_EQ(Player(), guest);
  EXPECT_EQ(app->saves.userId, guest);
  EXPECT_EQ(app->login.LoggedUser()->Name, "Mara Lindqvist");
  EXPECT_EQ(app->events, std::vector<std::string>{});
}

TEST_F(KvLoginTest, ALogoutGivesANewGuestAndForgetsThePerson) {
  LogIn(Providers::Facebook);
  const std::string player = Player();
  EXPECT_EQ(LogOut(Providers::Facebook).Message, "Logged out successfully");
  EXPECT_TRUE(app->analytics.Reports.back().starts_with("kv_facebook_login fb_action=logout fb_name=Mara"));
  const std::string guest = Player();
  EXPECT_NE(guest, "");
  EXPECT_NE(guest, player);
  EXPECT_EQ(app->saves.userId, guest);
  EXPECT_FALSE(app->login.LoggedUser());
  EXPECT_EQ(app->auth->GetServerUserId(), std::nullopt);
  for (const char* key : {KvLoginUser::ID_KEY, KvLoginUser::PICTURE_URL_KEY, KvLoginUser::NAME_KEY,
                          KvLoginUser::PROVIDER_KEY, KvLoginUser::USER_ID_KEY})
    EXPECT_FALSE(System<EngineStore>().Has(key)) << key;

  // The person is known by now: their own game comes back.
  EXPECT_TRUE(LogIn(Providers::Facebook).Success);
  EXPECT_EQ(Player(), player);

  // When the new guest can't be created, the player chooses a login: no guest appears behind the login screen later.
  services.Add({.Path = "/anonymous", .Status = 500});
  stage.ExpectLog("There is no new guest");
  EXPECT_TRUE(LogOut(Providers::Facebook).Success);
  stage.Pass(60);
  EXPECT_EQ(Player(), "");
  EXPECT_TRUE(app->login.NeedsLogin());
  stage.ExpectLog("Cannot logout from Facebook because it is not logged in");
  EXPECT_FALSE(LogOut(Providers::Facebook).Success);
  EXPECT_TRUE(LogOut(Providers::Backend).Success);
}

TEST_F(KvLoginTest, AFailedFacebookLoginLeavesTheGuestOrTheChoiceOfALogin) {
  const auto failAt = [&](const std::string& path) {
    const std::string player = Player();
    services.Add({.Path = path, .Drop = true});
    stage.ExpectLog("Error: ERROR_OPERATION. ");  // of the identity module
    stage.ExpectLog("Error: ERROR_OPERATION. ");  // of this one
    if (!app->login.LoggedUser()) stage.ExpectLog("There is no logged user (value is null).");
    EXPECT_FALSE(LogIn(Providers::Facebook).Success) << path;
    stage.Pass(60);
    EXPECT_EQ(Player(), player) << path;
    EXPECT_EQ(app->login.NeedsLogin(), player.empty()) << path;
    EXPECT_FALSE(app->login.IsLoggedIntoSocial()) << path;
    EXPECT_EQ(app->auth->GetServerUserId(), std::nullopt) << path;
  };
  const std::vector<std::string> calls = {"/facebook/login", "/authServer/custom", "/game-login", "/default/custom"};
  for (const std::string& call : calls) failAt(call);
  LogIn(Providers::Backend);
  const std::string guest = Player();
  failAt("/users");  // without a guest, the login goes on
  for (const std::string& call : calls) failAt(call);
  Facebook().CancelsDialogs = true;
  EXPECT_EQ(LogIn(Providers::Facebook).Message, "");
  Facebook().DialogError = "The app is blocked";
  stage.ExpectLog("Failed to login with Facebook: The app is blocked");
  stage.ExpectLog("Error: ERROR_OPERATION. The app is blocked");
  EXPECT_EQ(LogIn(Providers::Facebook).Message, "The app is blocked");
  EXPECT_EQ(Player(), guest);
}

TEST_F(KvLoginTest, APlayerWithoutAGameUserIsLoggedInAgain) {
  LogIn(Providers::Facebook);
  const std::string player = Player();
  app->auth->LogoutGameUser();
  Restart();
  stage.PassUntil([&] { return Logged("Legacy login finished."); });
  EXPECT_EQ(Player(), player);
  EXPECT_EQ(app->events, std::vector<std::string>{"in Facebook true"});
  EXPECT_TRUE(Logged("Login with Facebook successfully: Login finished successfully. Provider: Facebook. "));

  // After a failure the login is repeated, by the player if need be, for as long as Facebook doesn't end the session.
  app->auth->LogoutGameUser();
  for (const auto& [trouble, needsLogin] : std::initializer_list<std::pair<const char*, bool>>{
           {"/facebook/login status=500", false},
           {"/facebook/login status=401 body=<html>", false},
           {R"(/facebook/login status=401 body={"type": "errors/40100"})", true}}) {
    services.Add(LocalServices::ParseTrouble(trouble));
    for (int i = 0; i < 2; ++i) stage.ExpectLog("Login with Facebook on Kv Server failure.");
    Restart();
    stage.Pass(1);
    EXPECT_TRUE(app->login.IsLoggedIntoSocial()) << trouble;
    EXPECT_EQ(Player(), "") << trouble;
    EXPECT_EQ(app->login.NeedsLogin(), needsLogin) << trouble;
  }
  stage.Await(app->login.RepairLogin());
  EXPECT_EQ(Player(), player);

  app->auth->LogoutGameUser();
  services.Add({.Path = "/facebook/login", .Status = 401, .Body = R"({"type": "errors/40100"})"});
  EndFacebookSession();
  for (const char* log : {"Kv Server failure", "Kv Server failure", "Error fetching user data", "no logged user"})
    stage.ExpectLog(log);
  stage.Await(app->login.RepairLogin());
  EXPECT_FALSE(app->login.IsLoggedIntoSocial());
  EXPECT_TRUE(app->login.NeedsLogin());
}

// The server has rejected Facebook's token, and the player chooses to play as a guest.
TEST_F(KvLoginTest, AGuestBeginsWithoutTheFacebookSessionThatCouldNotBeRepeated) {
  stage.Await(Facebook().LogIn({}));
  services.Add({.Path = "/facebook/login", .Status = 401, .Body = R"({"type": "errors/40100"})"});
  for (int i = 0; i < 2; ++i) stage.ExpectLog("Login with Facebook on Kv Server failure.");
  Restart();
  stage.Pass(1);
  EXPECT_TRUE(LogIn(Providers::Backend).Success);
  EXPECT_TRUE(app->auth->IsAnonymous());
  EXPECT_FALSE(app->login.IsLoggedIntoSocial());
}

TEST_F(KvLoginTest, ASessionThatNeverBecameALoginEndsWithoutTheGuest) {
  LogIn(Providers::Backend);
  const std::string guest = Player();
  stage.Await(Facebook().LogIn({}));
  EXPECT_TRUE(LogOut(Providers::Facebook).Success);
  EXPECT_EQ(Player(), guest);

  // Nor does a Facebook player become another person whose session is found at the next start.
  LogIn(Providers::Facebook);
  Facebook().Player = {"1042231", "Tomas Reyl", ""};
  stage.Await(Facebook().LogIn({}));  // and the game is closed
  Restart();
  EXPECT_EQ(Player(), guest);
  EXPECT_FALSE(app->login.IsLoggedIntoSocial());
}

TEST_F(KvLoginTest, TheLogHasFacebooksErrorsWithoutTokensAndNames) {
  LogIn(Providers::Facebook);
  const std::string token = Facebook().CurrentToken()->Text;
  Facebook().GraphError = "There was a problem";
  for (const std::string& body : {R"({"error": {"message": "Malformed access token )" + token + R"("}})",
                                  std::string(R"({"name": "Ada Quill"})")}) {
    Facebook().GraphErrorBody = body;
    stage.ExpectLog("Error fetching user data: There was a problem. ");
    EXPECT_FALSE(stage.Await(app->social.FetchUserData("me")));
  }
  EXPECT_TRUE(Logged("Malformed access token ***"));
  EXPECT_FALSE(Logged(token) || Logged("Ada Quill"));
}

TEST_F(KvLoginTest, OnlyFacebookItselfCanEndTheSessionAndThePlayerPlaysOn) {
  LogIn(Providers::Facebook);
  const std::string player = Player();
  stage.Pass(0.2);
  Facebook().GraphCalls.clear();
  for (const char* body : {"", "<html>Welcome to the hotel</html>", "{}", R"({"error": "expired"})",
                           R"({"error": {"type": "OAuthException", "code": 2, "is_transient": true}})"}) {
    Facebook().GraphError = "There was a problem";
    Facebook().GraphErrorBody = body;
    app->login.NotifyAppResume();
    app->login.NotifyGotFocus();
    stage.Pass(0.2);
    EXPECT_EQ(std::exchange(Facebook().GraphCalls, {}), std::vector<std::string>{"GET /me?fields=id"});
    EXPECT_TRUE(app->login.IsLoggedIntoSocial()) << body;
  }

  EndFacebookSession();
  app->login.NotifyAppResume();
  stage.Pass(0.5);
  EXPECT_FALSE(app->login.IsLoggedIntoSocial());
  EXPECT_EQ(app->events.back(), "out Facebook true");
  Restart();
  EXPECT_EQ(Player(), player);
  EXPECT_FALSE(app->login.NeedsLogin());
}

TEST_F(KvLoginTest, EveryAppleAttemptGetsOneResult) {
  EXPECT_EQ(app->apple.GetIOSMajorVersion(), -1);
  stage.ExpectLog("Apple login error: You need an iOS device to use AppleLogin.");
  const Task<KvLoginResult> refused = app->login.Login(Providers::Apple);
  ASSERT_TRUE(refused.IsFinished());
  EXPECT_EQ(refused.Result().Message, "Apple login error: You need an iOS device to use AppleLogin.");

  Phone().Version = "12.4";
  EXPECT_FALSE(app->login.CanLoginInto(Providers::Apple));
  Phone().Version = "13.0";
  EXPECT_TRUE(app->login.CanLoginInto(Providers::Apple));

  const Completion<Vendors::AppleSignInResult> first, second, third;
  Phone().NextResult = first.Task();
  const auto replaced = app->login.Login(Providers::Apple);
  Phone().NextResult = second.Task();
  stage.ExpectLog("Another sign-in has taken the place of this one");
  const auto login = app->login.Login(Providers::Apple);
  EXPECT_FALSE(stage.Await(replaced).Success);
  first.Complete(Vendors::AppleSignInResult{.Result = 1, .UserId = "8", .IdToken = "8.late"});
  second.Complete(Vendors::AppleSignInResult{.Result = 1, .UserId = "9", .DisplayName = "Ada", .IdToken = "9.token"});
  EXPECT_TRUE(stage.Await(login).Success);
  EXPECT_EQ(app->login.LoggedUser()->UserId, "9");

  Restart();
  EXPECT_TRUE(app->login.IsLoggedInto(Providers::Apple));
  const std::size_t events = app->events.size();
  EXPECT_EQ(LogOut(Providers::Apple).Message, "Logging out of Apple.");
  EXPECT_EQ(app->events.size(), events);
  stage.Pass(1);
  EXPECT_TRUE(app->auth->IsAnonymous());
  Restart();
  EXPECT_FALSE(app->login.IsLoggedInto(Providers::Apple));

  Phone().Version = "17.0";
  Phone().NextResult = second.Task();
  LogIn(Providers::Apple);
  stage.Await(Facebook().LogIn({}));  // and the game is closed
  Restart();
  EXPECT_FALSE(app->login.IsLoggedIntoSocial());
  EXPECT_TRUE(app->login.IsLoggedInto(Providers::Apple));
  LogOut(Providers::Backend);
  EXPECT_FALSE(app->login.IsLoggedInto(Providers::Apple));

  Phone().Version = "17.0";
  Phone().NextResult = third.Task();
  third.Complete(Vendors::AppleSignInResult{});
  stage.ExpectLog("User # not authorized. Credential Status: NotFound.");
  EXPECT_FALSE(LogIn(Providers::Apple).Success);
}

TEST_F(KvLoginTest, SecretsAndNamesStayOutOfTheLog) {
  LogIn(Providers::Facebook);
  Restart();
  LogOut(Providers::Facebook);
  stage.Pass(1);
  for (const std::string secret : {"1041970.local", "Mara", "Lindqvist"}) EXPECT_FALSE(Logged(secret)) << secret;
  stage.ExpectLog("The identity provider is not supported");
  const KvLoginResult none = LogIn(Providers::None);
  EXPECT_EQ(none.Provider, Providers::Facebook);
  EXPECT_EQ(app->events, std::vector<std::string>{"out Facebook true"});
}

}  // namespace
}  // namespace KvKit
