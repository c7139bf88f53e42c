/*
 * Checks what reaches the remote sink when records are logged, using an in-process HTTP service in
 * place of the network. The fixture connects that service and turns posting on. The tests then log
 * through KvDebug or publish directly, and read the captured requests back with Posted. The
 * response is a member that a test can change between requests.
 */
#include "framework/core/logging/LogIntake.h"

#include <cstdlib>
#include <gtest/gtest.h>

#include "engine/data/Json.h"
#include "engine/net/InProcessHttp.h"
#include "framework/core/logging/KvDebug.h"
#include "framework/core/logging/LogConfig.h"
#include "testing/Stage.h"

namespace KvKit {
namespace {

class LogIntakeTest : public testing::Test {
 protected:
  LogIntakeTest() { Connect(); }

  void Connect() {
    http = &stage.Runtime().Provide<IHttp, InProcessHttp>([this](const HttpRequest&) { return response; });
    // LogConfig reads the key in its constructor, so the variable must be set before the first
    // Instance() call on the stage. After that call it is no longer needed.
    setenv("LogIntakeAPIKey", "key0123", 1);
    LogConfig::Instance().LogIntakeBaseURL = "https://logs.test/v1/input/";
    unsetenv("LogIntakeAPIKey");
    LogConfig::Instance().ShouldSendToLogIntake = true;
  }

  std::vector<std::string> Posted(std::string_view member) {
    // LogManagement doesn't await its posts, so some time has to pass before the requests are
    // counted.
    stage.Pass(0.1);
    std::vector<std::string> values;
    for (const HttpRequest& request : http->Requests) {
      const JsonDocument record(request.Body);
      values.emplace_back(record[member].Text());
    }
    return values;
  }

  // Declared before the stage, and so destroyed after it, because the HTTP handler reads it
  // through this.
  HttpResponse response{.Status = 200};
  Testing::Stage stage;
  InProcessHttp* http = nullptr;
};

TEST_F(LogIntakeTest, PostsARecordAsOneRequest) {
  stage.ExpectLog("x");
  KvDebug::LogCritical("x", "Shop", SourceTypes::Game);
  const std::string run = Posted("host").at(0);
  const HttpRequest& request = http->Requests[0];
  EXPECT_EQ(request.Method + " " + request.Url, "POST https://logs.test/v1/input/key0123");
  ASSERT_EQ(request.Headers.size(), 1);
  EXPECT_EQ(request.Headers[0].Value, "application/json; charset=utf-8");
  EXPECT_EQ(request.Body, R"({"ddsource":"KvLogs","host":")" + run +
                              R"(","service":"com.lotreign.gavelon","status":"Critical","message":"[Game][Shop] x"})");
}

TEST_F(LogIntakeTest, IdentifiesEachRun) {
  KvDebug::Log("one");
  // Clearing the history leaves the run's identifier alone, so both records carry the same
  // 36-character GUID.
  KvDebug::ClearLogHistory();
  KvDebug::Log("two");
  const std::vector<std::string> first = Posted("host");
  EXPECT_EQ(first.at(0).size(), 36);
  EXPECT_EQ(first.at(0), first.at(1));
  stage.Restart();
  // The restarted run has its own systems, so the HTTP service and the settings must be put in
  // place again.
  Connect();
  KvDebug::Log("three");
  EXPECT_NE(Posted("host").at(0), first[0]);
}

TEST_F(LogIntakeTest, PostsWhatTheViewHidesButNeitherItsOwnTypeNorWhileOff) {
  LogConfig::Instance().SetSourceTypeFilter({});
  KvDebug::Log("hidden");
  KvDebug::Log("private", "Login", SourceTypes::Logs);
  Engine::LogWarning("of the engine");
  // The flag is read when a record is added, not when its request goes out. The earlier records
  // are therefore still posted, although no time has passed since they were logged.
  LogConfig::Instance().ShouldSendToLogIntake = false;
  KvDebug::Log("off");
  EXPECT_EQ(Posted("message"),
            (std::vector<std::string>{"[Undefined][] hidden", "[External][External] of the engine"}));
}

TEST_F(LogIntakeTest, LogsEveryOtherStatusOnceAndWithoutTheToken) {
  // Only 200 counts as success, so even 202 is logged and yields false. Status 0 stands for a
  // network error, which yields false without a log line.
  for (const auto& [failure, logged] : std::initializer_list<std::pair<HttpResponse, const char*>>{
           {{.Status = 202, .Body = "{}"}, "Response Code: Accepted Response: {}"},
           {{.Status = 404, .Body = "No /v1/input/key0123"}, "Response Code: NotFound Response: No /v1/input/***"},
           {{.Status = 299}, "Response Code: 299 Response: "},
           {{.Status = 0}, nullptr},
       }) {
    response = failure;
    http->Requests.clear();
    if (logged) stage.ExpectLog(logged);
    EXPECT_FALSE(stage.Await(LogIntake({}, "run").PublishLog()));
    // One request means that the logged failure wasn't posted itself.
    EXPECT_EQ(Posted("host").size(), 1);
  }
}

}  // namespace
}  // namespace KvKit
