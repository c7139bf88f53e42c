/*
 * Builds the headers and URLs shared by requests to the game services, and reports the network
 * flag, from system values read at each call.
 */
#include "framework/core/web/WebRequests.h"

#include "engine/core/PlatformInfo.h"
#include "engine/core/Runtime.h"

namespace KvKit {

std::vector<HttpHeader> WebRequests::BaseHeader() {
  return {{"Content-Type", "application/json"},
          {"Accept", "application/json"},
          {"X-Corvane-Bundle-Id", System<PlatformInfo>().BundleId},
          {"X-Ondrel-Auth-Migrated", "true"}};
}

std::string WebRequests::GenerateKvServerUrl(std::string_view urlPathAndQuery, bool isDevEnv) {
  const auto& addresses = System<KvServerAddresses>();
  return (isDevEnv ? addresses.Development : addresses.Production) + std::string(urlPathAndQuery);
}

InternetStatus WebRequests::GetInternetStatus() {
  return System<PlatformInfo>().HasNetwork ? InternetStatus::Online : InternetStatus::Offline;
}

}  // namespace KvKit
