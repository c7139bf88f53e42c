#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/net/Http.h"
#include "framework/KvKit.h"

namespace KvKit {

enum class InternetStatus { Online = 0, Offline = 1 };

class IWebRequests {
 public:
  virtual ~IWebRequests() = default;
  virtual void OpenURL(const std::string& url) = 0;
};

using ResponseHandler = std::function<void(const HttpResponse&)>;

// Where the maker's game services answer: scheme and host, without a slash at the end.
struct KvServerAddresses {
  std::string Production = "https://api.corvane.example";
  std::string Development = "https://api-dev.corvane.example";
};

// The framework's HTTP requests. Each call sends one, with exactly the headers that it is given; the task it returns
// can be awaited besides the handler or instead of one. What a failure means is the caller's business.
//
// Calls of the game services are shorter with ApiCall.
class WebRequests : public IWebRequests {
 public:
  // What every call of the game services starts with. Add the call's own headers to the copy.
  static std::vector<HttpHeader> BaseHeader();

  static Task<HttpResponse> PostRequest(std::string url, std::string requestBody, std::vector<HttpHeader> requestHeader,
                                        ResponseHandler response, int timeout);
  static Task<HttpResponse> PutRequest(std::string url, std::string requestBody, std::vector<HttpHeader> requestHeader,
                                       ResponseHandler response, int timeout);
  static Task<HttpResponse> GetRequest(std::string url, std::vector<HttpHeader> requestHeader, ResponseHandler response,
                                       int timeout);

  // The same to a path of the game services, which begins with a slash.
  static Task<HttpResponse> PostRequestKvServer(std::string_view urlPathAndQuery, std::string bodyData,
                                                std::vector<HttpHeader> requestHeader, ResponseHandler responseCallback,
                                                bool isDevEnv, int timeout);
  static Task<HttpResponse> GetRequestKvServer(std::string_view urlPathAndQuery, std::vector<HttpHeader> requestHeader,
                                               ResponseHandler responseCallback, bool isDevEnv, int timeout);
  static std::string GetKvServerUrl(bool isDevEnv);
  static std::string GenerateKvServerUrl(std::string_view urlPathAndQuery, bool isDevEnv);

  // No answer, or a status of 400 and above. Whoever needs a success asks HasSucceeded() of the answer.
  static bool HasError(const HttpResponse& response);
  static InternetStatus GetInternetStatus();

  void OpenURL(const std::string& url) override;
};

}  // namespace KvKit
