#include "framework/services/notifications/KvPushNotifications.h"

#include <gtest/gtest.h>

#include "engine/data/EngineStore.h"
#include "engine/data/Json.h"
#include "engine/net/InProcessHttp.h"
#include "testing/Stage.h"

namespace KvKit {
namespace {

// A user whom the test signs in and out.
class SomeUser final : public IAuthProvider {
 public:
  std::string Id;
  bool HasToken = true;

  void LogIn(std::string id) {
    Id = std::move(id);
    LoggedIntoGameAuth();
  }
  void LogoutGameUser() override {
    Id.clear();
    LoggedOffFromGameAuth();
  }
  void LogoutCrossUser() override {}
  Task<> LoginWithInstallation() override { return {}; }
  bool IsAnonymous() const override { return true; }
  Task<> LoginWithFacebook(std::string, std::string) override { return {}; }
  Task<> LoginWithApple(std::string, std::string) override { return {}; }
  std::string GetGameUserId() const override { return Id; }
  std::optional<std::string> GetServerUserId() const override { return {}; }
  Task<KvAuthResult> GetGameIdToken(Providers provider) override {
    const Completion<KvAuthResult> response;
    response.Complete(KvAuthResult{HasToken, HasToken ? "" : "expired", "token of " + Id, Id, provider});
    return response.Task();
  }
  Task<KvAuthResult> GetCrossAppIdToken(Providers) override { return {}; }
};

class PushTest : public testing::Test {
 protected:
  KvPushNotifications& Start() {
    auto made = std::make_unique<KvPushNotificationsDummy>();
    provider = made.get();
    module = std::make_unique<KvPushNotifications>(user, std::move(made));
    module->Initialize();
    return *module;
  }

  // What reached the server: "user token=device token".
  std::vector<std::string> Registered() {
    stage.Pass(0.1);
    std::vector<std::string> all;
    for (const HttpRequest& request : http.Requests) {
      const JsonDocument body(request.Body);
      all.push_back(request.Headers.back().Value + "=" + body["firebase_token"].RequireText());
    }
    return all;
  }

  Testing::Stage stage;
  SomeUser user;
  HttpResponse response{.Status = 200};
  InProcessHttp& http =
      stage.Runtime().Provide<IHttp, InProcessHttp>([this](const HttpRequest&) -> DelayedResponse { return response; });
  KvPushNotificationsDummy* provider = nullptr;
  std::unique_ptr<KvPushNotifications> module;
};

using Texts = std::vector<std::string>;

TEST_F(PushTest, EachUserRegistersOnce) {
  Start();
  EXPECT_EQ(Registered(), Texts());
  user.LogIn("ann");
  user.LogIn("ann");  // while the first registration is under way
  EXPECT_EQ(Registered(), Texts{"token of ann="});
  EXPECT_TRUE(http.Requests[0].Url.ends_with("/push/v2/user/me/register-token"));
  Start();
  EXPECT_EQ(Registered(), Texts{"token of ann="});
  user.LogoutGameUser();
  user.LogIn("bob");
  EXPECT_EQ(Registered(), (Texts{"token of ann=", "token of bob="}));
}

TEST_F(PushTest, RemembersWhatWasSentNotWhatCameMeanwhile) {
  Start();
  provider->TokenReceived("old");
  http.Latency = 1;
  user.LogIn("ann");
  stage.Pass(0.5);
  provider->TokenReceived("new");  // while "old" is under way
  stage.Pass(0.75);
  response = {.Status = 503};
  stage.ExpectLog("Status: 503");
  stage.Pass(1);
  EXPECT_EQ(System<EngineStore>().Text(KvPushNotifications::LAST_SENT_TOKEN), "old");
  EXPECT_EQ(System<EngineStore>().Text(KvPushNotifications::TOKEN_BEING_SENT, "missing"), "");

  response = {.Status = 200};
  user.LogIn("ann");
  stage.Pass(1.5);
  EXPECT_EQ(System<EngineStore>().Text(KvPushNotifications::LAST_SENT_TOKEN), "new");
  user.LogIn("ann");
  EXPECT_EQ(Registered(), (Texts{"token of ann=old", "token of ann=new", "token of ann=new"}));
}

TEST_F(PushTest, AFailureIsTriedAgainAtTheNextOccasion) {
  user.Id = "ann";
  response = {.Status = 400, .Body = R"({"title": "T", "detail": "D"})"};
  stage.ExpectLog("Error in request.\nStatus: 400\nTitle: T\nDetail: D");
  Start();
  stage.Pass(0.1);
  response = {.Status = 502, .Body = "<html>"};
  stage.ExpectLog("Status: 502");
  user.LogIn("ann");
  stage.Pass(0.1);
  user.HasToken = false;
  stage.ExpectLog("Error to get auth user token: expired");
  user.LogIn("ann");
  stage.Pass(0.1);
  user.HasToken = true;
  response = {.Status = 204};
  user.LogIn("ann");
  EXPECT_EQ(Registered().size(), 3);
  user.LogIn("ann");
  EXPECT_EQ(Registered().size(), 3);
}

}  // namespace
}  // namespace KvKit
