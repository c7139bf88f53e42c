/*
 * Checks the shared request data and the error texts of ReadJson against an in-process HTTP
 * service. The fixture's handler answers with whatever `response` holds, and the service keeps the
 * requests it got in `http.Requests`. A test makes a call, lets a frame of the runtime pass, and
 * then looks at the recorded request or the finished task. The third test makes no call and only
 * changes system values.
 */
#include "framework/core/web/WebRequests.h"

#include <gtest/gtest.h>

#include "engine/core/PlatformInfo.h"
#include "engine/core/Runtime.h"
#include "engine/net/InProcessHttp.h"
#include "framework/core/web/ApiCall.h"

namespace KvKit {
namespace {

class WebRequestsTest : public testing::Test {
 protected:
  // Keeps the order of the headers, so that a comparison also proves that the base headers come
  // first.
  std::string Headers(const HttpRequest& request) {
    std::string names;
    for (const HttpHeader& header : request.Headers) names += header.Name + "=" + header.Value + " ";
    return names;
  }

  HttpResponse response{.Status = 200};
  Runtime runtime;
  InProcessHttp& http =
      runtime.Provide<IHttp, InProcessHttp>([this](const HttpRequest&) -> DelayedResponse { return response; });
};

TEST_F(WebRequestsTest, ACallCarriesTheBaseHeadersAndThenItsOwn) {
  System<PlatformInfo>().BundleId = "com.example.game";
  CallApi({.Method = "PUT", .Url = "http://api/c", .Headers = {{"X-Token", "t"}}, .Body = "{}"});
  runtime.Frame(0.1);
  EXPECT_EQ(Headers(http.Requests[0]),
            "Content-Type=application/json Accept=application/json X-Corvane-Bundle-Id=com.example.game "
            "X-Ondrel-Auth-Migrated=true X-Token=t ");
  EXPECT_EQ(http.Requests[0].Timeout, 30);
}

TEST_F(WebRequestsTest, SaysWhyThereIsNoDocument) {
  struct Case {
    HttpResponse response;
    std::string failure;
  };
  // A failure of "" stands for success. Text that isn't JSON gives the same error as no body. 302
  // counts as a failure but brings no error text, so its detail is blank.
  for (const Case& each : std::vector<Case>{
           {{.Status = 200, .Body = "{\"token\":\"t\"}"}, ""},
           {{.Status = 204}, "The response body is empty."},
           {{.Status = 200, .Body = "busy"}, "The response body is empty."},
           {{.Status = 302}, "Error: 302 Detail: ."},
           {{.Status = 404, .Body = "{}"}, "Error: 404 Detail: HTTP status 404."},
           {{.Error = "Timeout"}, "Error: 0 Detail: Timeout."},
       }) {
    response = each.response;
    const auto call = CallApi({.Url = "http://api/me"});
    runtime.Frame(0.1);
    const auto document = ReadJson(call.Result());
    EXPECT_EQ(document ? "" : document.error(), each.failure);
  }
}

TEST_F(WebRequestsTest, KnowsItsServersAndTheNetwork) {
  System<KvServerAddresses>() = {.Production = "https://api", .Development = "http://127.0.0.1:8080"};
  EXPECT_EQ(WebRequests::GenerateKvServerUrl("/auth/v3/users", false), "https://api/auth/v3/users");
  EXPECT_EQ(WebRequests::GenerateKvServerUrl("/auth/v3/users", true), "http://127.0.0.1:8080/auth/v3/users");
  EXPECT_EQ(WebRequests::GetInternetStatus(), InternetStatus::Online);
  System<PlatformInfo>().HasNetwork = false;
  EXPECT_EQ(WebRequests::GetInternetStatus(), InternetStatus::Offline);
}

}  // namespace
}  // namespace KvKit
