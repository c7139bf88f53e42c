#include "engine/assets/AssetBundle.h"
#include "engine/data/Encoding.h"
#include "engine/data/Text.h"
#include "localservices/Features.h"

// Downloadable content. All stores get the same bundle.

namespace LocalServices {

static const std::string& RequireBundle(const Call& call) {
  const auto found = call.Content.Bundles().find(call.Parameters[0]);
  if (found == call.Content.Bundles().end()) throw Refusal(40400, "There is no such content");
  return found->second;
}

// 128 bits that change with the bundle's bytes.
static std::string VersionOf(const std::string& bundle) { return Replace(GuidOf(bundle), "-", ""); }

static std::string GetMetadata(const Call& call) {
  call.RequireUser(GameProject);
  const std::string& name = call.Parameters[0];
  const std::string& bundle = RequireBundle(call);
  return JsonObject("dlc_name", name, "url", call.Origin() + "/dlc/v1/bundles/" + PercentEncode(name), "content_type",
                    "asset_bundle", "content_id", VersionOf(bundle), "dlc_size", bundle.size(), "raw_size",
                    (bundle.size() + 1023) / 1024, "integrity", std::to_string(AssetBundle::Checksum(bundle)),
                    "integrity_algorithm", "crc32");
}

static HttpResponse GetBundle(const Call& call) {
  return {.Status = 200, .Headers = {{"Content-Type", "application/octet-stream"}}, .Body = RequireBundle(call)};
}

std::vector<Route> DlcRoutes() {
  return {
      {"GET", "/dlc/v1/dlcs/{name}/download", GetMetadata, {.Path = "/dlc/v1/dlcs/sample/download?store=google"}},
      {"GET", "/dlc/v1/bundles/{name}", GetBundle, {.Path = "/dlc/v1/bundles/sample"}},
  };
}

}  // namespace LocalServices
