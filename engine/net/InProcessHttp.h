#pragma once

#include <functional>
#include <string_view>
#include <vector>

#include "engine/core/Owner.h"
#include "engine/net/Http.h"

namespace Engine {

// What a handler answers: with status 0 the request was processed, but the answer got lost.
struct DelayedResponse : HttpResponse {
  DelayedResponse(HttpResponse response = {}, double delay = 0) : HttpResponse(std::move(response)), Delay(delay) {}
  double Delay;  // seconds until it arrives
};

// Requests that a function of this process answers: the local game services, or a few lines of a test.
//
//   auto& http = runtime.Provide<IHttp, InProcessHttp>([&](const HttpRequest& request) -> DelayedResponse {
//     if (++calls <= 2) return HttpResponse{.Status = 503};    // fails twice, then works
//     return {{.Status = 200, .Body = "{}"}, 0.5};
//   });
//   http.Latency = 0.2;
//   EXPECT_EQ(http.Count("POST", "/purchases"), 3);
//
// Answers come in a later frame, and delays pass on the game's own clock, as real seconds. One that takes longer than
// the request's time-out comes too late: the handler has done its work, and the caller hears of no answer.
class InProcessHttp final : public IHttp, public Owner {
 public:
  using Handler = std::function<DelayedResponse(const HttpRequest&)>;
  explicit InProcessHttp(Handler answers) : handler(std::move(answers)) {}

  Task<HttpResponse> Send(HttpRequest request) override;

  double Latency = 0;                 // seconds that every answer takes
  std::vector<HttpRequest> Requests;  // all that reached the handler, in order
  // How many of them had the method, and a path that ends so.
  int Count(std::string_view method, std::string_view path) const;

 private:
  Handler handler;
};

}  // namespace Engine
