/*
 * Plays out an HTTP exchange as a coroutine against a handler in the same process, timed by the
 * Clock's real time. A request with a Progress can be aborted, so its exchange runs as a task of
 * its own that is watched from outside; others run Exchange directly. Exchange checks the request,
 * waits for the latency, records the request, calls the handler, waits for its delay and lets the
 * body arrive frame by frame.
 */
#include "engine/net/InProcessHttp.h"

#include <algorithm>

#include "engine/core/Waits.h"

namespace Engine {

Task<HttpResponse> InProcessHttp::Send(HttpRequest request) {
  return request.Progress ? ExchangeUnlessAborted(std::move(request)) : Exchange(std::move(request));
}

Task<HttpResponse> InProcessHttp::ExchangeUnlessAborted(HttpRequest request) {
  const Task<HttpResponse> exchange = Exchange(request);
  co_await NextFrame();
  co_await Until([&] { return exchange.IsFinished() || request.Progress->IsAborted; });
  // An exchange that finishes in the same frame as an abort still returns its own result.
  if (exchange.IsFinished()) co_return co_await exchange;
  exchange.Stop();
  co_return NetworkError(AbortedError);
}

Task<HttpResponse> InProcessHttp::Exchange(HttpRequest request) {
  const Clock& clock = System<Clock>();
  const double timeout = request.Timeout > 0 ? request.Timeout : 1e9;
  const double deadline = clock.RealTime() + timeout;
  const std::string problem = ValidationError(request);
  // A request with a problem skips the latency and reaches neither Requests nor the handler.
  co_await RealSeconds(problem.empty() ? std::min(Latency, timeout) : 0);
  if (!problem.empty()) co_return NetworkError(problem);

  Requests.push_back(request);
  DelayedResponse response = handler(request);
  // With a timeout of 2, a Latency of 0.5 and a Delay of 3, left is 1.5: the error comes 2 seconds
  // after the start. If Latency exceeds the timeout, left is negative and even a Delay of 0 times
  // out.
  const double left = timeout - Latency;
  if (response.Delay > 0) co_await RealSeconds(std::min(response.Delay, left));
  if (response.Delay > left) co_return NetworkError(TimeoutError(request));

  HttpProgress unwatched;
  HttpProgress& progress = request.Progress ? *request.Progress : unwatched;
  const std::size_t total = response.Body.size();
  if (AnnouncesLength) progress.TotalBytes = total;
  const double start = clock.RealTime();
  // The bytes are counted before the deadline is checked, so a body that is complete by then still
  // succeeds. An empty body skips the loop.
  while ((progress.ReceivedBytes = ArrivedBytes(total, clock.RealTime() - start)) < total) {
    if (clock.RealTime() >= deadline) co_return NetworkError(TimeoutError(request));
    co_await NextFrame();
  }
  co_return WithErrorText(std::move(response));
}

std::size_t InProcessHttp::ArrivedBytes(std::size_t total, double seconds) const {
  const std::size_t sent = BytesPerSecond > 0 ? static_cast<std::size_t>(BytesPerSecond * seconds) : total;
  // A StallsAfter below total keeps the loop in Exchange waiting until the deadline.
  return std::min({total, sent, StallsAfter.value_or(total)});
}

int InProcessHttp::Count(std::string_view method, std::string_view path) const {
  return static_cast<int>(std::ranges::count_if(Requests, [&](const HttpRequest& request) {
    // Without a '?', find returns npos and substr keeps the whole address.
    const std::string_view address = request.Url;
    return request.Method == method && address.substr(0, address.find('?')).ends_with(path);
  }));
}

}  // namespace Engine
