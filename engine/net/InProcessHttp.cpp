#include "engine/net/InProcessHttp.h"

#include <algorithm>

#include "engine/core/Waits.h"

namespace Engine {

Task<HttpResponse> InProcessHttp::Send(HttpRequest request) {
  const double timeout = request.Timeout > 0 ? request.Timeout : 1e9;
  const std::string problem = ValidationError(request);
  co_await RealSeconds(problem.empty() ? std::min(Latency, timeout) : 0);
  if (!problem.empty()) co_return NetworkError(problem);

  Requests.push_back(request);
  DelayedResponse response = handler(request);
  const double left = timeout - Latency;
  if (response.Delay > 0) co_await RealSeconds(std::min(response.Delay, left));
  if (response.Delay > left)
    co_return NetworkError("No response within " + std::to_string(request.Timeout) + " seconds");
  co_return WithErrorText(std::move(response));
}

int InProcessHttp::Count(std::string_view method, std::string_view path) const {
  return static_cast<int>(std::ranges::count_if(Requests, [&](const HttpRequest& request) {
    const std::string_view address = request.Url;
    return request.Method == method && address.substr(0, address.find('?')).ends_with(path);
  }));
}

}  // namespace Engine
