#include "vendors/backend/HttpRemoteValues.h"

#include <stdexcept>

#include "engine/core/Clock.h"
#include "engine/core/Console.h"
#include "engine/core/Runtime.h"
#include "engine/data/Files.h"
#include "engine/net/Http.h"
#include "vendors/backend/BackendAddress.h"

namespace Vendors {

using namespace Engine;

static JsonDocument ValuesOf(const HttpResponse& response) {
  if (!response.HasSucceeded())
    throw std::runtime_error(response.Error.empty() ? "Status " + std::to_string(response.Status) : response.Error);
  JsonDocument values(response.Body);
  if (!values.Root().IsObject()) throw std::runtime_error("The response is not a JSON object. " + values.Error());
  return values;
}

HttpRemoteValues::HttpRemoteValues(std::filesystem::path cacheFile) : file(std::move(cacheFile)) {
  if (file.empty()) return;
  const auto stored = ReadFile(file);
  if (stored) active = fetched = JsonDocument(*stored);
  if (!stored && !stored.error().IsMissing()) LogWarning(stored.error().Text);
}

std::string HttpRemoteValues::GetValue(std::string_view key) const {
  if (const JsonNode value = active[key]) return value.Text();
  const auto found = defaults.find(key);
  return found == defaults.end() ? "" : found->second;
}

Task<> HttpRemoteValues::FetchAndActivate() {
  if (!IsFresh()) co_await Fetch();
  Activate();
}

bool HttpRemoteValues::IsFresh() const {
  return fetchedAt && System<Clock>().RealTime() - *fetchedAt < minimumFetchInterval.TotalSeconds();
}

Task<> HttpRemoteValues::Fetch() {
  lastFetch = {};
  const HttpResponse response =
      co_await System<IHttp>().Send({.Url = System<BackendAddress>().Url + "/remote-values", .Timeout = 60});
  lastFetch = {FetchStatus::Failure, response.Status == 429 ? "Throttled" : "Error"};  // unless the values can be read
  fetched = ValuesOf(response);
  lastFetch = {.Status = FetchStatus::Success};
  fetchedAt = System<Clock>().RealTime();
  Store(response.Body);
}

void HttpRemoteValues::Store(const std::string& json) const {
  if (file.empty()) return;
  if (const auto written = WriteCacheFile(file, json); !written) LogWarning(written.error().Text);
}

}  // namespace Vendors
