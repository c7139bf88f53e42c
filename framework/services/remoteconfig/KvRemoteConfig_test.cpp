#include "framework/services/remoteconfig/KvRemoteConfig.h"

#include <gtest/gtest.h>

#include "engine/assets/Assets.h"
#include "engine/data/Files.h"
#include "engine/net/InProcessHttp.h"
#include "framework/services/remoteconfig/RemoteConfigFallbackStrategy.h"
#include "testing/RecordedAnalytics.h"
#include "testing/Stage.h"
#include "vendors/backend/HttpRemoteValues.h"

namespace KvKit {

struct RatingRule {
  bool enabled = false;
  int triggerRank = 0;
};
BOOST_DESCRIBE_STRUCT(RatingRule, (), (enabled, triggerRank))

namespace {

class RemoteConfigTest : public testing::Test {
 protected:
  RemoteConfigTest() {
    Add("BuildConfig/Test", "{}");
    Ship("Game", R"({"Rating": {"enabled": true, "triggerRank": 5}, "Group": "main", "experiment_1": "empty",
                     "experiment_2": "empty", "experiment_3": "empty", "experiment_4": "empty"})");
    stage.Runtime().Provide<Assets>(stage.DataFolder());
  }

  void Ship(const std::string& name, std::string_view json) { Add("KvRemoteConfig/" + name, json); }
  void Add(const std::string& path, std::string_view json) {
    EXPECT_TRUE(WriteFile(stage.DataFolder() / (path + ".json"), json));
  }

  // The app starts, with whatever earlier starts have kept.
  KvRemoteConfig& Start() {
    stage.Runtime().Provide<Vendors::IRemoteValues, Vendors::HttpRemoteValues>(stage.DataFolder() / "Values.json");
    analytics.Reports.clear();
    auto& config = stage.Runtime().Provide<KvRemoteConfig>(analytics);
    config.Initialize();
    return config;
  }

  Testing::Stage stage;
  Testing::RecordedAnalytics analytics;
  HttpResponse response{.Status = 200, .Body = "{}"};
  InProcessHttp& http =
      stage.Runtime().Provide<IHttp, InProcessHttp>([this](const HttpRequest&) -> DelayedResponse { return response; });
};

TEST_F(RemoteConfigTest, FetchedValuesCountAndStayForStartsWithoutNetwork) {
  response.Body = R"({"Group": "vip", "Rating": "{\"triggerRank\":7}", "experiment_2": "B"})";
  const auto& config = Start();
  EXPECT_FALSE(config.Initialized());
  EXPECT_EQ(config.GetValue("Group"), "\"main\"");
  stage.PassUntil([&] { return config.Initialized(); });
  EXPECT_EQ(config.GetValue("Group"), "vip");
  EXPECT_EQ(config.GetValue("Rating"), R"({"triggerRank":"7", "enabled":"true"})");
  EXPECT_EQ(analytics.Reports,
            (std::vector<std::string>{"kv_fb_remote_fetch_completed message=Fetch completed successfully.",
                                      "kv_fb_remote_apply_data_success message=Remote data is available now.",
                                      "experiment_2 := B"}));

  response = {.Error = "Could not resolve host"};
  stage.ExpectLog("Fetch encountered an error: Could not resolve host.");
  const auto& next = Start();
  stage.PassUntil([&] { return next.Initialized(); }, 1);
  EXPECT_EQ(next.GetValue("Group"), "vip");
  EXPECT_EQ(analytics.Reports,
            (std::vector<std::string>{"kv_fb_remote_fetch_error message=Could not resolve host", "experiment_2 := B"}));
}

TEST_F(RemoteConfigTest, StartUpWaitsForAFewSecondsAndLateValuesStillCount) {
  response.Body = R"({"Group": "late"})";
  http.Latency = KvRemoteConfig::TIMEOUT_LIMIT + 5;
  const auto& config = Start();
  stage.Pass(KvRemoteConfig::TIMEOUT_LIMIT - 0.1, 0.1);
  EXPECT_FALSE(config.Initialized());
  stage.Pass(0.2, 0.1);
  EXPECT_TRUE(config.Initialized());
  EXPECT_EQ(config.GetValue("Group"), "\"main\"");
  stage.Pass(5, 0.1);
  EXPECT_EQ(config.GetValue("Group"), "late");
}

TEST_F(RemoteConfigTest, TheRemoteValueIsTheFetchedOneOrElseTheDefault) {
  response.Body = R"({"Rating": "{\"triggerRank\":7}", "Group": ""})";
  const auto& config = Start();
  EXPECT_EQ(config.GetRemoteValue("Rating"), R"({"enabled":"true", "triggerRank":"5"})");
  EXPECT_EQ(config.GetValue("Rating"), config.GetRemoteValue("Rating"));
  stage.PassUntil([&] { return config.Initialized(); });
  EXPECT_EQ(config.GetRemoteValue("Rating"), R"({"triggerRank":7})");
  EXPECT_EQ(config.GetRemoteValue("experiment_1"), "\"empty\"");
  EXPECT_EQ(config.GetRemoteValue("Group"), "");
  EXPECT_EQ(config.GetValue("Group"), "\"main\"");
  EXPECT_EQ(config.GetRemoteValue("Nothing"), "");
}

TEST_F(RemoteConfigTest, ARelaunchFetchesAgainAfterAnHourOrInDeveloperMode) {
  auto& config = Start();
  stage.Pass(1);
  const auto groupAfterRelaunch = [&](const char* group) {
    response.Body = JsonObject("Group", group);
    config.Initialize();
    stage.Pass(1);
    return config.GetValue<std::string>("Group");
  };
  EXPECT_EQ(groupAfterRelaunch("soon"), "main");
  stage.Pass(3600, 600);
  EXPECT_EQ(groupAfterRelaunch("later"), "later");
  config.SetDeveloperMode();
  EXPECT_EQ(groupAfterRelaunch("at once"), "at once");
}

TEST_F(RemoteConfigTest, ApplyingFetchedDataReportsTheLastFetch) {
  const std::string failure = "kv_fb_remote_apply_data_failure message=Fetch failed. Failure reason: ";
  const std::pair<HttpResponse, std::string> cases[] = {
      {{.Status = 200, .Body = "{}"}, "kv_fb_remote_apply_data_success message=Remote data is available now."},
      {{.Status = 200, .Body = "<html>"}, failure + "Error"},
      {{.Status = 429}, failure + "Throttled"}};
  for (const auto& [served, report] : cases) {
    response = served;
    if (report.starts_with(failure)) stage.ExpectLog("Fetch encountered an error");
    auto& config = Start();
    config.ApplyFetchedData();
    EXPECT_TRUE(analytics.Reports.empty()) << "the fetch is pending";
    stage.PassUntil([&] { return config.Initialized(); });
    analytics.Reports.clear();
    config.ApplyFetchedData();
    EXPECT_EQ(analytics.Reports, std::vector{report});
  }
}

TEST_F(RemoteConfigTest, ATypoInTheConsoleGivesTheShippedDefault) {
  response.Body = R"({"Group": "vip", "Rating": "{\"triggerRank\":\"seven\"}", "Number": "seven"})";
  const auto& config = Start();
  stage.PassUntil([&] { return config.Initialized(); });
  EXPECT_EQ(config.GetValue<std::string>("Group"), "vip");
  EXPECT_EQ(config.GetValue<std::string>("experiment_1"), "empty");

  stage.ExpectLog("Cant get key Rating on KvKit::RatingRule type!");
  const auto rule = config.GetValue<RatingRule>("Rating");
  ASSERT_TRUE(rule);
  EXPECT_TRUE(rule->enabled);
  EXPECT_EQ(rule->triggerRank, 5);
  stage.ExpectLog("Cant get key Number on int type!");
  EXPECT_FALSE(config.GetValue<int>("Number"));
  stage.ExpectLog("Nothing key not found in default values!");
  EXPECT_EQ(config.GetValue("Nothing"), "");
}

TEST_F(RemoteConfigTest, OfTwoDefaultsTheFirstCountsAndABrokenFileCostsOnlyItself) {
  Ship("Later", R"({"Group": "other", "Extra": [1, null]})");
  Ship("Broken", R"({"Group")");
  stage.ExpectLog("Remote config: key [Group] is duplicated in default values!");
  stage.ExpectLog("Remote config: KvRemoteConfig/Broken is no JSON object.");
  const auto& config = Start();
  EXPECT_EQ(config.GetShippedValue("Group"), "\"main\"");
  EXPECT_EQ(config.GetShippedValue("Extra"), R"([ "1", "null" ])");
}

TEST(RemoteConfigFallback, CompletesAValueWithItsDefault) {
  struct Case {
    std::string remote, shipped, result, error;
  };
  const std::string mismatch = "Type mismatch between remote";
  for (const Case& each : std::vector<Case>{
           {"", R"("x")", "", ""},
           {"text", "", "text", ""},
           {"text", R"("x")", "text", ""},
           {"5", R"("4")", "5", ""},
           {R"({"a":1})", R"({"a":"2", "b":"3"})", R"({"a":"1", "b":"3"})", ""},
           {R"({"z":null,"a":{"c":[1]}})", R"({"a":{"b":{}, "c":[ "2", "3" ]}})",
            R"({"z":"null", "a":{"c":[ "1" ], "b":{}}})", ""},
           {"[1,2]", R"([ "3" ])", R"([ "1", "2" ])", ""},
           {"text", R"({"a":"1"})", R"({"a":"1"})", mismatch},
           {R"({"a":1})", R"("x")", R"("x")", mismatch},
           {"[1]", R"({"a":"1"})", R"({"a":"1"})", mismatch},
           {R"({"a":{"b":1}})", R"({"a":[ "1" ]})", R"({"a":[ "1" ]})", mismatch},
           {R"({"a":1)", R"({"a":"2"})", R"({"a":"2"})", "A remote value is broken."},
       }) {
    Testing::Stage stage;
    if (!each.error.empty()) stage.ExpectLog(each.error);
    EXPECT_EQ(RemoteConfigFallbackStrategy::Complement(each.remote, each.shipped), each.result) << each.remote;
  }
}

}  // namespace
}  // namespace KvKit
