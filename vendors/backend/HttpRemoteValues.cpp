#include "vendors/backend/HttpRemoteValues.h"

#include <stdexcept>

#include "engine/core/Console.h"
#include "engine/core/Runtime.h"
#include "engine/data/Files.h"
#include "engine/net/Http.h"
#include "vendors/backend/BackendAddress.h"

namespace Vendors {

using namespace Engine;

HttpRemoteValues::HttpRemoteValues(std::filesystem::path remembersIn) : file(std::move(remembersIn)) {
  if (file.empty()) return;
  const auto stored = ReadFile(file);
  if (stored) fetched = JsonDocument(*stored);
  if (!stored && !stored.error().IsMissing()) LogWarning(stored.error().Text);
}

Task<> HttpRemoteValues::FetchAndActivate() {
  const HttpResponse answer =
      co_await System<IHttp>().Send({.Url = System<BackendAddress>().Url + "/remote-values", .Timeout = 60});
  if (!answer.HasSucceeded())
    throw std::runtime_error(answer.Error.empty() ? "Status " + std::to_string(answer.Status) : answer.Error);
  const JsonDocument values(answer.Body);
  if (!values.Root().IsObject()) throw std::runtime_error("The answer is no JSON object. " + values.Error());
  fetched = values;
  if (file.empty()) co_return;
  if (const auto written = WriteFile(file, answer.Body); !written) LogWarning(written.error().Text);
}

}  // namespace Vendors
