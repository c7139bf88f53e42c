#include <gtest/gtest.h>

#include "engine/core/Clock.h"
#include "framework/core/app/KvApp.h"
#include "framework/core/persistence/KvPlayerPrefs.h"
#include "framework/core/signals/SignalBoard.h"
#include "framework/core/signals/SignalDispatcher.h"
#include "framework/services/identity/IAuthProvider.h"
#include "game/core/api/Endpoints.h"
#include "game/core/api/GameApiClient.h"
#include "game/core/api/PerseveringRequestTask.h"
#include "game/core/api/RequestSignals.h"
#include "game/core/api/ServerClock.h"
#include "game/core/router/RouterService.h"
#include "testing/DiskFlushes.h"
#include "testing/GameStage.h"

namespace Gavelon {
namespace {

constexpr GameCall<> GetMe = {.Path = "/me", .Attempts = 5};

class GameApiTest : public testing::Test, public Owner {
 protected:
  GameApiTest() {
    signals.AddListener<TryingToReconnectSignal>(*this, [this] { received.emplace_back("reconnecting"); });
    signals.AddListener<ReconnectionFinishedSignal>(*this, [this](const ReconnectionFinishedSignal& signal) {
      received.emplace_back(signal.status ? "finished" : "given up");
    });
    signals.AddListener<RequiredUpdateSignal>(*this, [this] { received.emplace_back("update"); });
    signals.AddListener<ServerMaintenanceSignal>(*this, [this] { received.emplace_back("maintenance"); });
  }

  // How the call ends: "" or the status of its failure.
  template <class T>
  std::string Outcome(Task<T> task) {
    try {
      stage.Await(std::move(task));
      return "";
    } catch (const RequestFailureException& failure) {
      return std::to_string(failure.StatusCode);
    } catch (const RequiredUpdateException&) {
      received.emplace_back("thrown");
      return "update";
    } catch (const ServerMaintenanceException&) {
      received.emplace_back("thrown");
      return "maintenance";
    } catch (const JsonError&) {
      return "malformed";
    }
  }

  Testing::GameStage stage;
  GameApiClient& api = stage.GetService<GameApiClient>();
  SignalDispatcher& signals = stage.GetService<SignalDispatcher>();
  std::vector<std::string> received;
};

using Texts = std::vector<std::string>;

TEST_F(GameApiTest, RenamesThePlayer) {
  stage.Await(api.PostProfileInfo("Zoë", "https://photos/1.png"));
  EXPECT_EQ(stage.Http.Requests.back().Body, R"({"alias":"Zoë","picture":"https://photos/1.png","avatarFrame":""})");
  const ProfileInfo profile = stage.Await(api.GetProfileInfo());
  EXPECT_EQ(profile.alias, "Zoë");
  EXPECT_FALSE(profile.selectedCharacter.empty());
  EXPECT_EQ(stage.Events, (Texts{"post_profile_info_success", "get_profile_info_success"}));
}

TEST_F(GameApiTest, SendsTheHeadersInOrder) {
  const auto headers = [&] {
    stage.Await(api.GetProfile());
    std::string names;
    for (const HttpHeader& header : stage.Http.Requests.back().Headers) {
      const bool isToken = header.Name.ends_with("-Token");
      EXPECT_FALSE(isToken && header.Value.empty());
      names += header.Name + (isToken ? "" : "=" + header.Value) + "\n";
    }
    return names;
  };
  const std::string before =
      "Content-Type=application/json\nAccept=application/json\n"
      "X-Corvane-Bundle-Id=com.lotreign.gavelon\nX-Ondrel-Auth-Migrated=true\n";
  const std::string after = "X-Corvane-Game-Version=1.0.0\nX-Corvane-Game-User-Id-Data={\"user_id\":\"" +
                            KvApp::Auth().GetGameUserId() + "\"}\nX-Corvane-Game-User-Id-Token\n";
  EXPECT_EQ(headers(), before + "abtestgroup=DEFAULT\n" + after);
  EXPECT_EQ(stage.Http.Requests.back().Timeout, 15);

  stage.RemoteValues["GameServerGroup"] = "\"GROUP\r\n B\"";
  EXPECT_EQ(headers(), before + "abtestgroup=GROUP B\n" + after);
  stage.RemoteValues["GameServerGroup"] = std::string(20'000, 'B');  // servers refuse requests with such a header
  EXPECT_TRUE(headers() == before + "abtestgroup=DEFAULT\n" + after);

  stage.IsLoggedIntoFacebook = true;  // but without a user across games
  stage.Await(api.GetProfile());
  EXPECT_EQ(stage.Http.Requests.back().Headers.back().Name, "X-Corvane-Game-User-Id-Token");
  stage.Await(KvApp::Auth().LoginWithFacebook("fb1.token", "fb1"));
  stage.Await(api.GetProfile());
  EXPECT_EQ(stage.Http.Requests.back().Headers.back().Name, "X-Corvane-Cross-App-User-Id-Token");
  stage.Await(api.PostProfileInfo("Facebook", ""));
  const HttpHeader key = stage.Http.Requests.back().Headers.back();
  EXPECT_EQ(key.Name, "Idempotency-Key");
  EXPECT_EQ(key.Value.size(), 38u) << "a quoted GUID: " << key.Value;
  KvApp::Auth().LogoutCrossUser();
  stage.Await(api.GetProfile());
  EXPECT_EQ(stage.Http.Requests.back().Headers.back().Name, "X-Corvane-Game-User-Id-Token");
}

TEST_F(GameApiTest, RenewsTheTokenAfterA401) {
  stage.Services.Add({.Path = "/me", .Status = 401});
  EXPECT_EQ(Outcome(api.GetProfile()), "401");
  stage.Await(api.GetProfile());
  EXPECT_NE(stage.Http.Requests.back().Headers.back().Value, stage.Http.Requests.front().Headers.back().Value);
}

TEST_F(GameApiTest, FailsQuietlyBeforeThereIsAPlayer) {
  KvApp::Auth().LogoutGameUser();
  EXPECT_EQ(Outcome(api.GetProfile()), "0");
  EXPECT_TRUE(stage.Http.Requests.empty());
}

TEST_F(GameApiTest, TriesAgainAfterLongerAndLongerPauses) {
  stage.Services.Add({.Path = "/me", .Times = 2, .Status = 500});
  stage.ExpectLog("Error on request: retrying. Request Failure!");
  stage.ExpectLog("StatusCode: 500");
  const auto call = api.Call(GetMe);
  const auto countAfter = [&](double seconds) {
    stage.Pass(seconds);
    return stage.Http.Count("GET", "/me");
  };
  EXPECT_EQ(countAfter(0.1), 1);
  EXPECT_EQ(countAfter(0.35), 1);
  EXPECT_EQ(countAfter(0.15), 2);
  EXPECT_EQ(countAfter(0.85), 2);
  EXPECT_EQ(countAfter(0.2), 3);
  EXPECT_TRUE(call.HasSucceeded());
  EXPECT_EQ(received, (Texts{"reconnecting", "finished"}));
}

TEST_F(GameApiTest, GivesUpWhenARetryCannotHelp) {
  struct Case {
    std::string trouble;
    int attempts;
    std::string outcome;
    int requests;
    Texts dispatched;
  };
  for (const Case& each : std::vector<Case>{
           {"/me status=404 always", 5, "404", 1, {"given up"}},
           {"/me status=400 always", 5, "400", 1, {"given up"}},
           {"/me status=429 always", 3, "429", 3, {"reconnecting", "given up"}},
           {"/me drop always", 2, "0", 2, {"reconnecting", "given up"}},
           {"/me status=302 always", 1, "302", 1, {}},
           {"/me status=200 always body=<html>", 2, "200", 2, {"reconnecting", "given up"}},
           {"/me status=200 always", 1, "200", 1, {}},
           {"/me status=204 always", 1, "204", 1, {}},
           {"/me update", 5, "update", 1, {"update", "thrown"}},
           {"/me maintenance", 5, "maintenance", 1, {"maintenance", "thrown"}},
           {"/me status=500 body=errors/40004", 1, "500", 1, {}},
       }) {
    SCOPED_TRACE(each.trouble);
    stage.Services.ClearTrouble();
    stage.Services.Add(LocalServices::ParseTrouble(each.trouble));
    stage.Http.Requests.clear();
    received.clear();
    for (int i = 1; i < each.requests; ++i) stage.ExpectLog("Error on request");
    EXPECT_EQ(Outcome(api.Call(GameCall<>{.Path = "/me", .Attempts = each.attempts})), each.outcome);
    EXPECT_EQ(stage.Http.Count("GET", "/me"), each.requests);
    EXPECT_EQ(received, each.dispatched);
  }
}

TEST(RequestFailure, IsARefusalOnlyWhenTheServiceItselfSaysNo) {
  const struct {
    int status;
    const char* body;
    bool isRefusal;
  } cases[] = {
      {404, "", true},        {404, "{}", true},   {422, R"({"type": "errors/42259"})", true},
      {404, "<html>", false}, {404, "404", false}, {401, "{}", false},
      {408, "", false},       {429, "{}", false},  {500, "{}", false},
      {200, "", false},       {0, "", false},
  };
  for (const auto& [status, body, isRefusal] : cases)
    EXPECT_EQ(RequestFailureException({.Status = status, .Body = body}).IsRefusal(), isRefusal) << status << body;
}

TEST_F(GameApiTest, BroadcastsTheProfileResponse) {
  Texts names;
  signals.AddListener<GetProfileResponseSignal>(*this, [&](const GetProfileResponseSignal& signal) {
    names.push_back(signal.message["profile"]["alias"].Text());
  });
  stage.Await(api.GetProfile());
  stage.Services.Add({.Path = "/me", .Status = 500});
  EXPECT_EQ(Outcome(api.GetProfile()), "500");
  EXPECT_EQ(names, Texts{"Guest"});
}

TEST_F(GameApiTest, ReportsFailuresToTheAnalytics) {
  stage.Services.Add({.Path = "/configs", .Status = 500, .Body = "busy"});
  EXPECT_EQ(Outcome(api.GetConfigJson()), "500");
  stage.Services.Add({.Path = "/profile", .Malformed = true});
  EXPECT_EQ(Outcome(api.GetProfileInfo()), "200");
  stage.Services.Add({.Path = "/profile", .Status = 200, .Body = "[]"});
  EXPECT_EQ(Outcome(api.GetProfileInfo()), "malformed");
  EXPECT_EQ(stage.Events, (Texts{"configs_download_failed status_code=500 request_message=busy "
                                 "request_error=HTTP status 500",
                                 "get_profile_info_failed status_code=200 request_message= "
                                 "request_error=The response is not JSON",
                                 "get_profile_info_success"}));
}

TEST_F(GameApiTest, KnowsTheServersTimeWhateverThePlayerSets) {
  auto& clock = System<ServerClock>();
  auto& device = System<Clock>();
  clock = {};
  stage.Services.Add({.Path = "/configs", .Undated = true});
  stage.ExpectLog("Server date is null!");
  stage.Await(api.GetConfigJson());
  EXPECT_EQ(clock.UtcNow(), device.UtcNow());

  stage.ServerAhead = TimeSpan::FromDays(-400);
  stage.Await(api.GetConfigJson());
  const DateTime before = clock.UtcNow();
  EXPECT_NEAR((device.UtcNow() - before).TotalDays(), 400, 0.001);
  device.SetUtcNow(DateTime(2040, 1, 1));
  device.Sleep(TimeSpan::FromHours(8));
  stage.Pass(60, 1);
  stage.Services.Add({.Path = "/configs", .Undated = true});
  stage.Await(api.GetConfigJson());
  EXPECT_NEAR((clock.UtcNow() - before).TotalMinutes(), 8 * 60 + 1, 0.01);
}

TEST_F(GameApiTest, KeepsIdsWithinTheirPartOfThePath) {
  const GameCall<> levelUp = {.Method = "POST", .Path = "/characters/{0}/actions/level-up"};
  const std::pair<std::string, std::string> cases[] = {{"../me?", "..%2Fme%3F"}, {"..", "%2E%2E"}, {".", "%2E"}};
  for (const auto& [id, encoded] : cases) {
    EXPECT_NE(Outcome(api.Call(levelUp, "{}", id)), "");
    EXPECT_TRUE(stage.Http.Requests.back().Url.ends_with("/v1/characters/" + encoded + "/actions/level-up")) << id;
  }
}

TEST_F(GameApiTest, RemembersARewardThatCantBeClaimedNow) {
  std::vector<RoutingSource> routings;
  const Subscription router = GameServices::GetService<SignalBoard>().AddPublishListener<RoutingRequest>(
      [&](const RoutingRequest& request) { routings.push_back(request.Source); });
  stage.Services.Add({.Path = "/ads/rewarded", .Times = 5, .Status = 500});
  for (int i = 1; i < 5; ++i) stage.ExpectLog("Error on request");
  stage.Await(api.ClaimVideoAdReward());
  EXPECT_EQ(stage.Http.Count("POST", "/ads/rewarded"), 5);
  EXPECT_TRUE(KvPlayerPrefs::Get("ShouldRetryClaimAdReward", false));
  EXPECT_EQ(routings, std::vector{RoutingSource::Disconnected});

  const auto coins = [&] { return stage.StoredPlayer().currencies.softCurrency; };
  const int before = coins();
  stage.Await(api.ClaimVideoAdReward());
  EXPECT_FALSE(KvPlayerPrefs::Get("ShouldRetryClaimAdReward", true));
  EXPECT_EQ(routings.size(), 1u);
  const int ofTwoVideos = coins() - before;
  stage.Await(api.ClaimVideoAdReward());
  EXPECT_EQ(ofTwoVideos, 2 * (coins() - before - ofTwoVideos));
}

TEST_F(GameApiTest, AClaimIsOnTheDiskBeforeItsRequestLeaves) {
  const int before = Testing::DiskFlushes().Count;
  api.TryClaimVideoAdReward();
  EXPECT_EQ(Testing::DiskFlushes().Count, before + 1);
  EXPECT_EQ(stage.Http.Count("POST", "/ads/rewarded"), 0);
}

// The player closes the game while the claims are under way. One of the responses was lost.
TEST_F(GameApiTest, ClaimsWhatTheEarlierRunHasEarnedOnce) {
  constexpr GameCall<> claimDaily = {.Method = "POST", .Path = "/ads/daily-rewarded"};
  const auto before = stage.StoredPlayer().currencies;
  stage.AllowLog("Error on request");
  stage.Services.Add({.Path = "/ads/rewarded", .Drop = true});
  stage.Services.Add({.Path = "/ads/*", .Times = LocalServices::Trouble::Always, .Status = 503});
  stage.Services.Add({.Path = "/ads/daily-rewarded", .Times = LocalServices::Trouble::Always, .Status = 503});
  api.TryClaimVideoAdReward();
  api.Claim("", claimDaily, "{}");
  stage.Pass(1);
  stage.Kill();
  stage.Services.ClearTrouble();
  auto& newClient = stage.GetService<GameApiClient>();
  EXPECT_TRUE(stage.Await(newClient.TryClaimVideoAdReward()));
  stage.Await(newClient.RepeatClaims());
  const auto after = stage.StoredPlayer().currencies;
  EXPECT_GT(after.softCurrency, before.softCurrency);
  EXPECT_GT(after.hardCurrency, before.hardCurrency);
  stage.Await(newClient.RepeatClaims());
  EXPECT_EQ(ToJson(stage.StoredPlayer().currencies), ToJson(after));
}

TEST_F(GameApiTest, ARefusalAfterALostResponseEndsNoClaim) {
  stage.Services.Add({.Path = "/ads/rewarded", .Drop = true});
  stage.Services.Add({.Path = "/ads/rewarded", .Status = 403});
  stage.ExpectLog("Error on request");
  EXPECT_FALSE(stage.Await(api.TryClaimVideoAdReward()));
  const auto paid = stage.StoredPlayer().currencies;
  EXPECT_TRUE(stage.Await(api.TryClaimVideoAdReward()));
  EXPECT_EQ(ToJson(stage.StoredPlayer().currencies), ToJson(paid));
}

TEST_F(GameApiTest, OnlyTheServerItselfGrantsAReward) {
  for (const char* body : {"<html>Please log in</html>", ""}) {
    stage.Services.Add({.Path = "/ads/rewarded", .Times = 5, .Status = 200, .Body = body});
    for (int i = 1; i < 5; ++i) stage.ExpectLog("Error on request");
    EXPECT_FALSE(stage.Await(api.TryClaimVideoAdReward())) << body;
    EXPECT_TRUE(KvPlayerPrefs::Get("ShouldRetryClaimAdReward", false));
  }

  stage.Services.Add({.Path = "/configs", .Status = 200, .Body = "{}"});
  stage.Await(api.GetConfigJson());
  stage.Services.Add({.Path = "/ads/rewarded", .Status = 200});
  EXPECT_TRUE(stage.Await(api.TryClaimVideoAdReward())) << "a server that knows no keys may send an empty response";
}

}  // namespace
}  // namespace Gavelon
