#include "vendors/backend/HttpRemoteValues.h"

#include <stdexcept>

#include "engine/core/Console.h"
#include "engine/core/Runtime.h"
#include "engine/data/Files.h"
#include "engine/net/Http.h"
#include "vendors/backend/BackendAddress.h"

namespace Vendors {

using namespace Engine;

HttpRemoteValues::HttpRemoteValues(std::filesystem::path cacheFile) : file(std::move(cacheFile)) {
  if (file.empty()) return;
  const auto stored = ReadFile(file);
  if (stored) fetched = JsonDocument(*stored);
  if (!stored && !stored.error().IsMissing()) LogWarning(stored.error().Text);
}

Task<> HttpRemoteValues::FetchAndActivate() {
  const HttpResponse response =
      co_await System<IHttp>().Send({.Url = System<BackendAddress>().Url + "/remote-values", .Timeout = 60});
  if (!response.HasSucceeded())
    throw std::runtime_error(response.Error.empty() ? "Status " + std::to_string(response.Status) : response.Error);
  const JsonDocument values(response.Body);
  if (!values.Root().IsObject()) throw std::runtime_error("The response is not a JSON object. " + values.Error());
  fetched = values;
  if (file.empty()) co_return;
  if (const auto written = WriteFile(file, response.Body); !written) LogWarning(written.error().Text);
}

}  // namespace Vendors
