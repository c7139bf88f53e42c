#include "framework/services/web/WebRequests.h"

#include <gtest/gtest.h>

#include "engine/core/PlatformInfo.h"
#include "engine/core/Runtime.h"
#include "engine/net/InProcessHttp.h"
#include "framework/services/web/ApiCall.h"

namespace KvKit {
namespace {

class WebRequestsTest : public testing::Test {
 protected:
  std::string Headers(const HttpRequest& request) {
    std::string names;
    for (const HttpHeader& header : request.Headers) names += header.Name + "=" + header.Value + " ";
    return names;
  }

  HttpResponse answer{.Status = 200};
  Runtime runtime;
  InProcessHttp& http =
      runtime.Provide<IHttp, InProcessHttp>([this](const HttpRequest&) -> DelayedResponse { return answer; });
};

TEST_F(WebRequestsTest, RequestsCarryTheirHeadersOnlyAndReportOnce) {
  System<PlatformInfo>().BundleId = "com.example.game";
  std::vector<int> reported;
  const ResponseHandler report = [&](const HttpResponse& response) { reported.push_back(response.Status); };
  WebRequests::PostRequest("http://api/a", "é", {}, report, 30);
  WebRequests::GetRequest("http://api/b", {{"X-Own", "1"}}, nullptr, 15);
  CallApi({.Method = "PUT", .Url = "http://api/c", .Headers = {{"X-Token", "t"}}, .Body = "{}"});
  EXPECT_TRUE(reported.empty());
  runtime.Frame(0.1);
  runtime.Frame(0.1);
  EXPECT_EQ(reported, std::vector<int>{200});
  EXPECT_EQ(Headers(http.Requests[0]), "");
  EXPECT_EQ(http.Requests[0].Body, "é");
  EXPECT_EQ(Headers(http.Requests[1]), "X-Own=1 ");
  EXPECT_EQ(Headers(http.Requests[2]),
            "Content-Type=application/json Accept=application/json X-Corvane-Bundle-Id=com.example.game "
            "X-Ondrel-Auth-Migrated=true X-Token=t ");
  EXPECT_EQ(http.Requests[2].Timeout, 30);
}

TEST_F(WebRequestsTest, TellsErrorsFromAnswers) {
  struct Case {
    HttpResponse answer;
    bool hasError;
    std::string failure;
  };
  for (const Case& each : std::vector<Case>{
           {{.Status = 200, .Body = "{\"token\":\"t\"}"}, false, ""},
           {{.Status = 204}, false, "The response body is empty."},
           {{.Status = 200, .Body = "busy"}, false, "The response body is empty."},
           {{.Status = 302}, false, "Error: 302 Detail: ."},
           {{.Status = 404, .Body = "{}"}, true, "Error: 404 Detail: HTTP status 404."},
           {{.Error = "Timeout"}, true, "Error: 0 Detail: Timeout."},
       }) {
    answer = each.answer;
    const auto response = CallApi({.Url = "http://api/me"});
    runtime.Frame(0.1);
    EXPECT_EQ(WebRequests::HasError(response.Result()), each.hasError) << each.failure;
    const auto document = ReadJson(response.Result());
    EXPECT_EQ(document ? "" : document.error(), each.failure);
  }
}

TEST_F(WebRequestsTest, KnowsItsServersAndTheNetwork) {
  System<KvServerAddresses>() = {.Production = "https://api", .Development = "http://127.0.0.1:8080"};
  EXPECT_EQ(WebRequests::GenerateKvServerUrl("/auth/v3/users", false), "https://api/auth/v3/users");
  WebRequests::PostRequestKvServer("/auth/v3/users", "{}", {}, nullptr, true, 30);
  runtime.Frame(0.1);
  EXPECT_EQ(http.Requests.at(0).Url, "http://127.0.0.1:8080/auth/v3/users");
  EXPECT_EQ(WebRequests::GetInternetStatus(), InternetStatus::Online);
  System<PlatformInfo>().HasNetwork = false;
  EXPECT_EQ(WebRequests::GetInternetStatus(), InternetStatus::Offline);
  EXPECT_EQ(http.Requests.size(), 1u) << "Asking for the status sends nothing";
}

}  // namespace
}  // namespace KvKit
