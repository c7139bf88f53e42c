#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Task.h"

// Requests over HTTP. Which implementation answers is the runtime's choice: the real client (CurlHttp), or handlers in
// this process that a test watches (InProcessHttp).
//
//   HttpResponse answer = co_await System<IHttp>().Send({.Url = base + "/me", .Timeout = 15});
//   if (!answer.HasSucceeded()) LogError(answer.Error);
//
// Rules:
// - Sending never throws and never answers inside the call: the answer comes exactly once, on the main thread, also
//   when nobody waits for it any more. Only the end of the game ends a request early: it is cancelled.
// - Headers go out exactly as given, in their order, and no others but those that HTTP itself needs.
// - Addresses may be put together from parts: what may not stand in one is encoded. A value inside one goes through
//   PercentEncode first (Encoding.h).
// - Nothing is retried or remembered. A redirection is the answer; only a GET without headers, as for a picture,
// follows
//   it: headers hold tokens, which are for the server that they are sent to.
// - A request that can't be sent as it is (another scheme than http and https, a line break in a header) fails like one
//   without a network; so does an answer of more than 64 MB.

namespace Engine {

struct HttpHeader {
  std::string Name;
  std::string Value;
};

struct HttpRequest {
  std::string Method = "GET";
  std::string Url;
  std::vector<HttpHeader> Headers;
  std::string Body;  // raw bytes
  int Timeout = 0;   // seconds of real time; 0: none
};

struct HttpResponse {
  int Status = 0;     // 0: no answer
  std::string Error;  // what went wrong, for the log: why there is no answer, or a status of 400 and above in words
  std::vector<HttpHeader> Headers;
  std::string Body;

  bool IsNetworkError() const { return Status == 0; }
  bool IsHttpError() const { return Status >= 400; }
  bool HasSucceeded() const { return Status >= 200 && Status < 300; }
  // The first header of the name, in any letter case; nothing when there is none.
  std::optional<std::string> Header(std::string_view name) const;
};

class IHttp {
 public:
  static constexpr bool IsSystem = true;

  virtual ~IHttp() = default;
  virtual Task<HttpResponse> Send(HttpRequest request) = 0;
};

// For implementations: why the request can't be sent (empty: it can), an answer that never came, and one that came.
std::string ValidationError(const HttpRequest& request);
HttpResponse NetworkError(std::string why);
HttpResponse WithErrorText(HttpResponse response);

}  // namespace Engine
