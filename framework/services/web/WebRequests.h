#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/net/Http.h"
#include "framework/KvKit.h"

namespace KvKit {

enum class InternetStatus { Online = 0, Offline = 1 };

// Where the maker's game services answer: scheme and host, without a slash at the end.
struct KvServerAddresses {
  std::string Production = "https://api.corvane.example";
  std::string Development = "https://api-dev.corvane.example";
};

// What the requests to the game services have in common; ApiCall sends them.
class WebRequests {
 public:
  // What every call of the game services starts with. Add the call's own headers to the copy.
  static std::vector<HttpHeader> BaseHeader();

  // The address of a path of the game services, which begins with a slash.
  static std::string GenerateKvServerUrl(std::string_view urlPathAndQuery, bool isDevEnv);

  // What the device believes; nothing is sent.
  static InternetStatus GetInternetStatus();
};

}  // namespace KvKit
