#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/net/Http.h"
#include "framework/KvKit.h"

namespace KvKit {

enum class InternetStatus { Online = 0, Offline = 1 };

// The game services' scheme and host, without a trailing slash.
struct KvServerAddresses {
  static constexpr bool IsSystem = true;

  std::string Production = "https://api.corvane.example";
  std::string Development = "https://api-dev.corvane.example";
};

// The headers and addresses that all requests to the game services share. CallApi (ApiCall.h) sends the requests.
class WebRequests {
 public:
  // A copy of the headers that every call starts with.
  static std::vector<HttpHeader> BaseHeader();

  // The full URL of a path of the game services. The path must begin with a slash.
  static std::string GenerateKvServerUrl(std::string_view urlPathAndQuery, bool isDevEnv);

  // Reads the device's network flag; sends nothing.
  static InternetStatus GetInternetStatus();
};

}  // namespace KvKit
