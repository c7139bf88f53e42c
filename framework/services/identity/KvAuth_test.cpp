/*
 * Runs the identity module against local services in one process, so each test can script a
 * service's answer and then inspect the outcome. Requests pass through the in-process HTTP object
 * to the services, which share the stage's clock; a test adds a trouble for a path, calls the
 * login or token method and awaits its task. The checks then look at the current user, the
 * recorded requests, the log and the stored user file. Creating a second KvAuth over the same data
 * folder plays a restart, as the file is what carries the user over.
 */
#include "framework/services/identity/KvAuth.h"

#include <algorithm>
#include <cstdlib>
#include <gtest/gtest.h>

#include "engine/assets/Assets.h"
#include "engine/core/Clock.h"
#include "engine/data/Files.h"
#include "engine/data/Record.h"
#include "engine/net/InProcessHttp.h"
#include "framework/services/notifications/KvPushNotifications.h"
#include "localservices/Services.h"
#include "testing/Stage.h"

namespace KvKit {
namespace {

// The identity module on the local services, without a login module above it.
class KvAuthTest : public testing::Test {
 protected:
  // Awaits the task and turns its exception into text, so an empty string means success. Tests
  // that ignore the result use it just to keep an expected failure from ending them.
  std::string FailureOf(const Task<>& task) {
    try {
      stage.Await(task);
    } catch (const std::exception& error) {
      return error.what();
    }
    return "";
  }
  // Joins the header names in the order sent, with a space after each one; expected strings
  // therefore end in a space too.
  std::string Headers(const HttpRequest& request) {
    std::string names;
    for (const HttpHeader& header : request.Headers) names += header.Name + " ";
    return names;
  }
  std::filesystem::path GameUserFile() const { return stage.DataFolder() / "Identity/GameUser.json"; }
  std::string GameToken() { return stage.Await(auth->GetGameIdToken(Providers::Backend)).Token; }

  // The config has to be on disk before Assets is provided over the folder, and both before the
  // KvAuth member is created.
  Assets& ProvideBuildConfig(std::string_view config) {
    const auto folder = stage.DataFolder() / "assets";
    EXPECT_TRUE(WriteFile(folder / "BuildConfig/Test.json", config));
    return stage.Runtime().Provide<Assets>(folder);
  }

  // Members are built from top to bottom and destroyed in reverse. The stage comes first because
  // the others use its runtime and folder, and auth comes last because it needs the HTTP object
  // and the assets.
  Testing::Stage stage;
  // Reading the time through the stage's clock lets SetUtcNow age tokens for the services and for
  // KvAuth together.
  LocalServices::Services services{{.Now = [] { return System<Clock>().UtcNow(); }}};
  InProcessHttp& http = stage.Runtime().Provide<IHttp, InProcessHttp>(
      [this](const HttpRequest& request) { return services.Handle(request); });
  Assets& assets = ProvideBuildConfig(R"({"previousBundleId": "com.example.old"})");
  std::unique_ptr<KvAuth> auth = KvAuthFactory::Create();
};

TEST_F(KvAuthTest, AGuestStaysOverARestart) {
  EXPECT_FALSE(auth->IsAnonymous());
  EXPECT_EQ(auth->GetGameUserId(), "");
  EXPECT_EQ(auth->GetServerUserId(), std::nullopt);
  std::string order;
  const auto listening = auth->LoggedIntoGameAuth.Listen([&] { order += "event "; });
  auth->LoginWithInstallation().Then([&](const Task<>&) { order += "login "; });
  // Waits for this exact order: the continuation of the login task runs before the event. An event
  // that came first would give "event login " and never match.
  stage.PassUntil([&] { return order == "login event "; });
  EXPECT_TRUE(auth->IsAnonymous());
  const std::string guest = auth->GetGameUserId();

  stage.ExpectLog("User is Already logged in.");
  EXPECT_EQ(FailureOf(auth->LoginWithInstallation()),
            "Anonymous sign in ecountered an error.\nUser is Already logged in.");
  EXPECT_EQ(auth->GetGameUserId(), guest);

  // The old object must be gone before the new one starts. A plain assignment would build the new
  // one while the old one still lives.
  auth = nullptr;
  auth = KvAuthFactory::Create();
  EXPECT_EQ(auth->GetGameUserId(), guest);
  EXPECT_TRUE(auth->IsAnonymous());
  // The provider is only echoed in the result: this guest never signed in with Apple, yet gets a
  // token with that ProviderId and their own user ID.
  const KvAuthResult user = stage.Await(auth->GetGameIdToken(Providers::Apple));
  EXPECT_TRUE(user.Success);
  EXPECT_EQ(user.UserId, guest);
  EXPECT_EQ(user.ProviderId, Providers::Apple);
  EXPECT_EQ(user.ToString().find(user.Token), std::string::npos);

  using std::filesystem::perms;
  // The file holds the refresh token, so other accounts on the machine may not read it.
  EXPECT_EQ(status(GameUserFile()).permissions(), perms::owner_read | perms::owner_write);
  auth->LogoutGameUser();
  EXPECT_FALSE(exists(GameUserFile()));
}

TEST_F(KvAuthTest, ATokenIsFetchedOnceUntilItExpires) {
  stage.ExpectLog("There is no user logged here.");
  const KvAuthResult nobody = stage.Await(auth->GetGameIdToken(Providers::Facebook));
  EXPECT_EQ(nobody.Message, "There is no user logged here.");
  EXPECT_EQ(nobody.ProviderId, Providers::Facebook);

  stage.Await(auth->LoginWithInstallation());
  const std::string first = stage.Await(auth->GetGameIdToken(Providers::Backend)).Token;
  // The second call is answered from memory: the token is the same and no renewal was requested.
  EXPECT_EQ(stage.Await(auth->GetGameIdToken(Providers::Backend)).Token, first);
  EXPECT_EQ(http.Count("POST", "/renew"), 0);

  System<Clock>().SetUtcNow(System<Clock>().UtcNow() + TimeSpan::FromHours(2));
  // Both calls start before either is awaited, so they overlap. They must share one renewal and
  // get the same token, which the count of 1 confirms.
  const auto one = auth->GetGameIdToken(Providers::Backend);
  const auto another = auth->GetGameIdToken(Providers::Backend);
  EXPECT_NE(stage.Await(one).Token, first);
  EXPECT_EQ(stage.Await(another).Token, one.Result().Token);
  EXPECT_EQ(http.Count("POST", "/renew"), 1);

  System<Clock>().SetUtcNow(System<Clock>().UtcNow() + TimeSpan::FromHours(2));
  // With the old token expired and the renewal dropped, the call reports a failure in its result
  // instead of throwing or handing out the old token.
  services.Add({.Path = "/renew", .Drop = true});
  stage.ExpectLog("Get User token failed");
  EXPECT_FALSE(stage.Await(auth->GetGameIdToken(Providers::Backend)).Success);
}

TEST_F(KvAuthTest, AGuestWhomTheServiceHasForgottenMakesRoomForANewOne) {
  stage.Await(auth->LoginWithInstallation());
  const std::string old = auth->GetGameUserId();
  // A fresh object knows the user from the file but has no ID token yet, so the next token call
  // has to renew.
  auth = KvAuthFactory::Create();
  // None of these answers proves that the user is gone: a 401 or 410 without a body, a 410 with an
  // unfamiliar error, and a 200 whose token contains a line break. The guest must survive all
  // four.
  for (const char* trouble : {"/renew status=401", "/renew status=410", R"(/renew status=410 body={"error": "Gone"})",
                              R"(/renew status=200 body={"idToken": "a\nb", "expiresIn": 3600})"}) {
    services.Add(LocalServices::ParseTrouble(trouble));
    stage.ExpectLog("Get User token failed");
    stage.Await(auth->GetGameIdToken(Providers::Backend));
    EXPECT_EQ(auth->GetGameUserId(), old) << trouble;
  }

  // Here the service itself answers for a refresh token it doesn't know. After that, a new login
  // succeeds instead of failing because somebody is already logged in.
  ASSERT_TRUE(WriteFile(GameUserFile(), JsonObject("userId", old, "isAnonymous", true, "refreshToken", "unknown")));
  auth = KvAuthFactory::Create();
  stage.ExpectLog("Get User token failed");
  stage.Await(auth->GetGameIdToken(Providers::Backend));
  EXPECT_EQ(FailureOf(auth->LoginWithInstallation()), "");
  EXPECT_NE(auth->GetGameUserId(), old);
}

TEST_F(KvAuthTest, AUserFileThatCantBeUsedIsKept) {
  const std::string damaged = GameUserFile().string() + ".damaged";
  // An empty file, JSON that is cut off, and a user ID of 9000 characters. Each pass overwrites
  // the user stored by the previous one, and the damaged copy must then hold the newest contents.
  for (const std::string& contents : {std::string(), std::string(R"({"userId": "ann", "refreshToken": "r)"),
                                      JsonObject("userId", std::string(9000, 'a'), "refreshToken", "r")}) {
    ASSERT_TRUE(WriteFile(GameUserFile(), contents));
    stage.ExpectLog("GameUser.json.damaged");
    auth = KvAuthFactory::Create();
    EXPECT_EQ(FailureOf(auth->LoginWithInstallation()), "");
    EXPECT_EQ(ReadFile(damaged).value_or("missing"), contents);
  }

  // One that can't be read now may be readable at the next start: it stays until a new user needs its place.
  remove(GameUserFile());
  // A link that points to itself exists but can't be opened, which gives a read error rather than
  // bad contents. The remove above is needed because the last login stored a file at this path.
  create_symlink(GameUserFile(), GameUserFile());
  stage.ExpectLog("can't read");
  auth = KvAuthFactory::Create();
  EXPECT_TRUE(is_symlink(GameUserFile()));
  stage.ExpectLog("GameUser.json.damaged");
  stage.Await(auth->LoginWithInstallation());
  EXPECT_TRUE(std::filesystem::is_symlink(damaged));
}

TEST_F(KvAuthTest, AGuestWhoCouldNotBeStoredIsStoredAsSoonAsPossible) {
  const std::filesystem::path obstacle = GameUserFile().string() + ".new";
  // A directory at the path with ".new" makes storing fail, while the guest stays signed in and
  // still gets tokens.
  create_directories(obstacle);
  stage.ExpectLog("can't write");  // once
  stage.Await(auth->LoginWithInstallation());
  const std::string guest = auth->GetGameUserId();
  EXPECT_NE(GameToken(), "");

  remove(obstacle);
  // With the obstacle gone, the next token call also stores the guest; a second KvAuth can then
  // read them from the file.
  GameToken();
  EXPECT_EQ(KvAuthFactory::Create()->GetGameUserId(), guest);
}

TEST_F(KvAuthTest, ASignInResponseIsChecked) {
  const auto signIn = [&](const std::string& id, const std::string& idToken, const std::string& refreshToken) {
    services.Add({.Path = "/anonymous",
                  .Status = 200,
                  .Body = JsonObject("userId", id, "idToken", idToken, "refreshToken", refreshToken)});
    return FailureOf(auth->LoginWithInstallation());
  };
  // Empty, with line breaks, not ASCII, and far too long. Each value is tried in all three fields,
  // and since a refused response leaves no user behind, the next attempt isn't rejected as a
  // second login.
  for (const std::string& bad : {std::string(), std::string("a\r\nb"), std::string("é"), std::string(9000, 'a')}) {
    EXPECT_NE(signIn(bad, "i", "r"), "");
    EXPECT_NE(signIn("ann", bad, "r"), "");
    EXPECT_NE(signIn("ann", "i", bad), "");
    EXPECT_EQ(auth->GetGameUserId(), "");
    EXPECT_FALSE(exists(GameUserFile()));
  }
  // A long ID token is normal: 1500 characters must pass although 9000 are refused.
  EXPECT_EQ(signIn("ann", std::string(1500, 'i'), "r"), "");
  auth = KvAuthFactory::Create();
  EXPECT_TRUE(auth->IsAnonymous()) << "although the response didn't say so";
}

TEST_F(KvAuthTest, A401DropsTheTokensThatWereSent) {
  stage.Await(auth->LoginWithInstallation());
  const std::string first = GameToken();
  KvPushNotifications push(*auth, std::make_unique<KvPushNotificationsDummy>());
  // The delay holds this 401 back until the first token has been replaced, so that it arrives as
  // an answer about an outdated token.
  services.Add({.Path = "/register-token", .Status = 401, .Delay = 5});
  push.Initialize();
  push.Shutdown();

  // A 500 says nothing about the tokens, so the game token is still the first one afterwards.
  services.Add({.Path = "/game-login", .Status = 500});
  stage.ExpectLog("Error: 500");
  FailureOf(auth->LoginWithFacebook("7.token", "7"));
  EXPECT_EQ(GameToken(), first);

  // A 401 from the game login drops both tokens sent with it: the game token differs below, and
  // the cross-app token needs one renewal.
  services.Add({.Path = "/game-login", .Status = 401});
  stage.ExpectLog("Error: 401");
  FailureOf(auth->LoginWithFacebook("7.token", "7"));
  const std::string second = GameToken();
  EXPECT_NE(second, first);
  stage.Await(auth->GetCrossAppIdToken(Providers::Facebook));
  EXPECT_EQ(http.Count("POST", "/authServer/renew"), 1);

  stage.ExpectLog("Status: 401");
  // Six passes the delay of 5, so the late answer has arrived when the token is compared.
  stage.Pass(6);
  EXPECT_EQ(GameToken(), second) << "the late 401 was about the first token";

  // This time the 401 concerns the token in use, which must be dropped.
  services.Add({.Path = "/register-token", .Status = 401});
  stage.ExpectLog("Status: 401");
  push.Initialize();
  stage.Pass(1);
  EXPECT_NE(GameToken(), second);
}

TEST_F(KvAuthTest, ALateGuestReplacesNobody) {
  // The guest's answer is delayed so that the Facebook login overtakes it. When it arrives, the
  // task must fail and leave the player signed in.
  services.Add({.Path = "/anonymous", .Delay = 5});
  const Task<> late = auth->LoginWithInstallation();
  stage.Await(auth->LoginWithFacebook("7.token", "7"));
  const std::string player = auth->GetGameUserId();
  EXPECT_EQ(FailureOf(late), "Somebody else has signed in meanwhile");
  EXPECT_EQ(auth->GetGameUserId(), player);
}

TEST_F(KvAuthTest, AGuestWhoIsNewOnFacebookKeepsTheirProgress) {
  stage.Await(auth->LoginWithInstallation());
  const std::string guest = auth->GetGameUserId();
  EXPECT_EQ(FailureOf(auth->LoginWithFacebook("1 2.token", "1 2")), "");
  EXPECT_EQ(auth->GetGameUserId(), guest);
  EXPECT_FALSE(auth->IsAnonymous());
  // Request 0 is the guest's login, 1 the lookup, 2 the Facebook login, 3 the cross-app sign-in
  // and 4 the game login. The space in the ID shows that the query is escaped, as %20.
  EXPECT_TRUE(http.Requests[1].Url.ends_with("/auth/v3/users?fb_ids=1%202"));
  EXPECT_EQ(http.Requests[2].Body, R"({"token":"1 2.token"})");
  EXPECT_TRUE(http.Requests[4].Url.ends_with("/auth/v3/users/" + *auth->GetServerUserId() + "/actions/game-login"));
  EXPECT_EQ(Headers(http.Requests[4]),
            "Content-Type Accept X-Corvane-Bundle-Id X-Ondrel-Auth-Migrated X-Corvane-Cross-App-User-Id-Token "
            "X-Corvane-Previous-Bundle-Id X-Corvane-Game-User-Id-Token ");

  // On a second phone the same person finds the game again; the guest's progress on that phone is dropped.
  auth->LogoutCrossUser();
  auth->LogoutGameUser();
  stage.Await(auth->LoginWithInstallation());
  EXPECT_NE(auth->GetGameUserId(), guest);
  EXPECT_EQ(FailureOf(auth->LoginWithFacebook("1 2.token", "1 2")), "");
  EXPECT_EQ(auth->GetGameUserId(), guest);
  // The last request is the sign-in with the game's custom token, so the game login is the one
  // before it. The lookup found another game user than this phone's guest, hence no guest token,
  // which was the last header the first time.
  EXPECT_FALSE(http.Requests[http.Requests.size() - 2].Headers.back().Name.contains("Game-User"));
}

TEST_F(KvAuthTest, ALoginThatFailsLeavesTheGuest) {
  struct Case {
    std::string trouble;
    std::string failure;
  };
  stage.Await(auth->LoginWithInstallation());
  const std::string guest = auth->GetGameUserId();
  // The cases follow the login from the lookup to the final game sign-in, breaking one step each
  // time. Only the start of the message is compared, because details may follow it.
  for (const Case& each : std::vector<Case>{
           {"/users drop", "Error in get the game user id trough facebook user id. Error "},
           {"/facebook/login status=500",
            "Login with Facebook on Kv Server failure. Error: 500 Detail: HTTP status 500."},
           {"/facebook/login status=200", "Login with Facebook on Kv Server failure. The response body is empty."},
           {"/authServer/custom drop", "SignInWithCustomTokenAsync encountered an error: "},
           {"/game-login drop", "Login with Backend Game Project on Kv Server failure. Error: 0 Detail: "},
           {"/game-login status=200",
            "Login with Backend Game Project on Kv Server failure.\nThe response body is empty."},
           {"/default/custom status=503", "Login with Backend Game Project failed\n Error: "},
       }) {
    services.Add(LocalServices::ParseTrouble(each.trouble));
    stage.ExpectLog(each.failure);
    const std::string failure = FailureOf(auth->LoginWithFacebook("7.token", "7"));
    EXPECT_TRUE(failure.starts_with(each.failure)) << failure;
    EXPECT_EQ(auth->GetGameUserId(), guest) << each.trouble;
  }
  // Nobody can lose anything here: the login goes on without the response.
  auth->LogoutGameUser();
  services.Add({.Path = "/users", .Drop = true});
  stage.ExpectLog("Error in get the game user id trough facebook user id.");
  EXPECT_EQ(FailureOf(auth->LoginWithFacebook("8.token", "8")), "");
  EXPECT_NE(auth->GetGameUserId(), "");
}

TEST_F(KvAuthTest, AFaultyListenerGetsTheResultOnce) {
  int results = 0;
  stage.ExpectLog("The screen is broken");
  auth->LoginWithInstallation().Then([&](const Task<>& login) {
    // One success adds 1 and a failure would add 100. If the exception below came back to the
    // listener as a failed login, the sum would be 101.
    results += login.HasSucceeded() ? 1 : 100;
    throw std::runtime_error("The screen is broken");
  });
  stage.Pass(1);
  EXPECT_EQ(results, 1);
  EXPECT_TRUE(auth->IsAnonymous());
}

TEST_F(KvAuthTest, TheKeyOfTheIdentityServiceIsASettingAndNeverShown) {
  setenv("authServerAndroidApiKey", "the-key", 1);
  auth = KvAuthFactory::Create();
  // The variable is removed before the login, so the key must have been taken when KvAuth was
  // created.
  unsetenv("authServerAndroidApiKey");
  stage.Await(auth->LoginWithFacebook("7.token", "7"));
  const auto hasKey = [](const HttpRequest& request) {
    return std::ranges::any_of(request.Headers, [](auto& header) { return header.Value == "the-key"; });
  };
  EXPECT_EQ(std::ranges::count_if(http.Requests, hasKey), 1);
  EXPECT_FALSE(std::ranges::any_of(stage.Log(), [](auto& line) { return line.contains("the-key"); }));
}

}  // namespace
}  // namespace KvKit
