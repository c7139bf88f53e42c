#include "framework/services/web/WebRequests.h"

#include "engine/core/PlatformInfo.h"
#include "engine/core/Runtime.h"

namespace KvKit {

namespace {

Task<HttpResponse> Send(HttpRequest request, ResponseHandler response) {
  Task<HttpResponse> answer = System<IHttp>().Send(std::move(request));
  if (response)
    answer.Then([response = std::move(response)](const Task<HttpResponse>& ended) {
      if (ended.HasSucceeded()) response(ended.Result());  // not when the game ended before the request
    });
  return answer;
}

}  // namespace

std::vector<HttpHeader> WebRequests::BaseHeader() {
  return {{"Content-Type", "application/json"},
          {"Accept", "application/json"},
          {"X-Corvane-Bundle-Id", System<PlatformInfo>().BundleId},
          {"X-Ondrel-Auth-Migrated", "true"}};
}

Task<HttpResponse> WebRequests::PostRequest(std::string url, std::string requestBody,
                                            std::vector<HttpHeader> requestHeader, ResponseHandler response,
                                            int timeout) {
  return Send({"POST", std::move(url), std::move(requestHeader), std::move(requestBody), timeout}, std::move(response));
}

Task<HttpResponse> WebRequests::PutRequest(std::string url, std::string requestBody,
                                           std::vector<HttpHeader> requestHeader, ResponseHandler response,
                                           int timeout) {
  return Send({"PUT", std::move(url), std::move(requestHeader), std::move(requestBody), timeout}, std::move(response));
}

Task<HttpResponse> WebRequests::GetRequest(std::string url, std::vector<HttpHeader> requestHeader,
                                           ResponseHandler response, int timeout) {
  return Send({"GET", std::move(url), std::move(requestHeader), "", timeout}, std::move(response));
}

Task<HttpResponse> WebRequests::PostRequestKvServer(std::string_view urlPathAndQuery, std::string bodyData,
                                                    std::vector<HttpHeader> requestHeader,
                                                    ResponseHandler responseCallback, bool isDevEnv, int timeout) {
  return PostRequest(GenerateKvServerUrl(urlPathAndQuery, isDevEnv), std::move(bodyData), std::move(requestHeader),
                     std::move(responseCallback), timeout);
}

Task<HttpResponse> WebRequests::GetRequestKvServer(std::string_view urlPathAndQuery,
                                                   std::vector<HttpHeader> requestHeader,
                                                   ResponseHandler responseCallback, bool isDevEnv, int timeout) {
  return GetRequest(GenerateKvServerUrl(urlPathAndQuery, isDevEnv), std::move(requestHeader),
                    std::move(responseCallback), timeout);
}

std::string WebRequests::GetKvServerUrl(bool isDevEnv) {
  const auto& addresses = System<KvServerAddresses>();
  return isDevEnv ? addresses.Development : addresses.Production;
}

std::string WebRequests::GenerateKvServerUrl(std::string_view urlPathAndQuery, bool isDevEnv) {
  return GetKvServerUrl(isDevEnv).append(urlPathAndQuery);
}

bool WebRequests::HasError(const HttpResponse& response) { return response.IsNetworkError() || response.IsHttpError(); }

InternetStatus WebRequests::GetInternetStatus() {
  return System<PlatformInfo>().HasNetwork ? InternetStatus::Online : InternetStatus::Offline;
}

void WebRequests::OpenURL(const std::string& url) { System<PlatformInfo>().OpenAddress(url); }

}  // namespace KvKit
