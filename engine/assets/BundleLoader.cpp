/*
 * Loads asset bundles from disk or over HTTP and reports the outcome in a BundleResult. A download
 * first tries its cache file through LoadBundle; only if that yields no bundle is the request
 * sent, and a reply that opens is written over the cache file.
 */
#include "engine/assets/BundleLoader.h"

#include "engine/core/Console.h"
#include "engine/core/PlatformInfo.h"
#include "engine/core/Waits.h"
#include "engine/data/Encoding.h"
#include "engine/data/Files.h"

namespace Engine {

namespace {

std::filesystem::path CacheFileOf(const BundleVersion& version) {
  return System<PlatformInfo>().DataFolder / "Bundles" / PercentEncode(version.Name) / PercentEncode(version.Version);
}

// The checksum is compared before decoding, so bytes that don't match never reach Decode. Without
// a checksum, decoding is the only check.
BundleResult Open(std::string_view bytes, std::optional<std::uint32_t> checksum) {
  if (checksum && AssetBundle::Checksum(bytes) != *checksum) return {.Error = "The bundle's checksum is wrong"};
  const auto bundle = AssetBundle::Decode(bytes);
  return bundle ? BundleResult{.Bundle = *bundle} : BundleResult{.Error = bundle.error()};
}

BundleResult OpenAndCache(const HttpResponse& response, const BundleVersion& version, std::uint32_t checksum) {
  BundleResult result = response.Error.empty() ? Open(response.Body, checksum) : BundleResult{.Error = response.Error};
  // Set before the early return, so that a failed download still reports its status.
  result.Status = response.Status;
  if (!result.Bundle) return result;
  // On a full disk the bundle still serves this run.
  if (const auto written = WriteCacheFile(CacheFileOf(version), response.Body); !written)
    LogError(written.error().Text);
  return result;
}

}  // namespace

Task<BundleResult> LoadBundle(std::filesystem::path file, std::optional<std::uint32_t> checksum) {
  co_await NextFrame();
  const auto bytes = ReadFile(file);
  co_return bytes ? Open(*bytes, checksum) : BundleResult{.Error = bytes.error().Text};
}

// The request and the version are used after the first wait, so the coroutine takes them by value.
Task<BundleResult> DownloadBundle(HttpRequest request, BundleVersion version, std::uint32_t checksum) {
  const BundleResult cached = co_await LoadBundle(CacheFileOf(version), checksum);
  if (cached.Bundle) co_return {.Bundle = cached.Bundle, .Status = 200};
  co_return OpenAndCache(co_await System<IHttp>().Send(std::move(request)), version, checksum);
}

void RemoveCachedBundle(const BundleVersion& version) {
  std::error_code ignored;
  // With an error code, remove doesn't throw.
  std::filesystem::remove(CacheFileOf(version), ignored);
}

}  // namespace Engine
