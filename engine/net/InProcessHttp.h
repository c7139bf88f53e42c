#pragma once

#include <functional>
#include <optional>
#include <string_view>
#include <vector>

#include "engine/core/Owner.h"
#include "engine/net/Http.h"

namespace Engine {

// A handler's result. Status 0 means that the request was processed, but its response was lost.
struct DelayedResponse : HttpResponse {
  DelayedResponse(HttpResponse response = {}, double delay = 0) : HttpResponse(std::move(response)), Delay(delay) {}
  double Delay;  // seconds until it arrives
};

// Passes requests to a handler in this process: the local game services, or a few lines of a test.
//
//   auto& http = runtime.Provide<IHttp, InProcessHttp>([&](const HttpRequest& request) -> DelayedResponse {
//     if (++calls <= 2) return HttpResponse{.Status = 503};    // fails twice, then works
//     return {{.Status = 200, .Body = "{}"}, 0.5};
//   });
//   http.Latency = 0.2;
//   EXPECT_EQ(http.Count("POST", "/messages"), 3);
//
// Responses arrive in a later frame; delays are real seconds on the game's Clock. When a response takes longer than the
// request's time-out, the handler has done its work, but the caller gets a network error.
class InProcessHttp final : public IHttp, public Owner {
 public:
  using Handler = std::function<DelayedResponse(const HttpRequest&)>;
  explicit InProcessHttp(Handler respond) : handler(std::move(respond)) {}

  Task<HttpResponse> Send(HttpRequest request) override;

  double Latency = 0;                      // seconds that every response takes
  double BytesPerSecond = 0;               // how fast a response's body arrives; 0: all at once
  std::optional<std::size_t> StallsAfter;  // a longer body stops at this many bytes, until the value is reset
  bool AnnouncesLength = true;             // false: HttpProgress::TotalBytes stays 0
  std::vector<HttpRequest> Requests;       // all that reached the handler, in order
  // The number of those requests with this method whose path ends with `path`.
  int Count(std::string_view method, std::string_view path) const;

 private:
  Task<HttpResponse> ExchangeUnlessAborted(HttpRequest request);
  Task<HttpResponse> Exchange(HttpRequest request);
  std::size_t ArrivedBytes(std::size_t total, double seconds) const;

  Handler handler;
};

}  // namespace Engine
