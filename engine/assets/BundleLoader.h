#pragma once

#include <cstdint>
#include <filesystem>
#include <optional>
#include <string>

#include "engine/assets/AssetBundle.h"
#include "engine/core/Task.h"
#include "engine/net/Http.h"

// Loads asset bundles from files, and downloads them through a cache in the data folder.
//
//   const BundleResult result = co_await DownloadBundle({.Url = url}, {"harbour", version}, checksum);
//   if (!result.Bundle) LogError(result.Error);
//
// - Both functions finish in a later frame, and report a failure in their result.
// - A version that is in the cache is not downloaded again. It is checked at every load; a damaged one is replaced.
// - Only a whole bundle with the right checksum enters the cache. It stays until RemoveCachedBundle.

namespace Engine {

// Names a file of the cache. Both texts may be untrusted.
struct BundleVersion {
  std::string Name;
  std::string Version;
};

struct BundleResult {
  BundlePtr Bundle;   // null after a failure
  std::string Error;  // why there is no bundle
  int Status = 0;     // of a download; 200 if the cache had the bundle
};

Task<BundleResult> LoadBundle(std::filesystem::path file, std::optional<std::uint32_t> checksum = std::nullopt);
Task<BundleResult> DownloadBundle(HttpRequest request, BundleVersion version, std::uint32_t checksum);
void RemoveCachedBundle(const BundleVersion& version);

}  // namespace Engine
