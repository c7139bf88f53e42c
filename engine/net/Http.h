#pragma once

#include <cstddef>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Task.h"

// Requests over HTTP. The runtime provides the implementation: the real client (CurlHttp), or a handler in this
// process, for tests (InProcessHttp).
//
//   HttpResponse response = co_await System<IHttp>().Send({.Url = base + "/me", .Timeout = 15});
//   if (!response.HasSucceeded()) LogError(response.Error);
//
// Rules:
// - Send() never throws and never completes inside the call. The response arrives exactly once, on the main thread,
//   even if nobody awaits it. Only the end of the game cancels a request; see HttpProgress for aborting one.
// - Headers are sent exactly as given, in their order. Only those that HTTP itself needs are added.
// - Characters that are illegal in a URL are encoded. Pass each value inside a URL through PercentEncode (Encoding.h).
// - Nothing is retried or cached. A redirect is returned as the response, because headers hold tokens that are meant
//   for one server only. A GET with no header besides Content-Type, as for a picture or a bundle, follows redirects.
// - An invalid request (a scheme other than http or https, a line break in a header) fails as a network error. So does
//   a response of more than 100 MiB.

namespace Engine {

struct HttpHeader {
  std::string Name;
  std::string Value;
};

// Follows a download, and aborts it. Share one with the request, and poll it:
//
//   const auto progress = std::make_shared<HttpProgress>();
//   const Task<HttpResponse> download = System<IHttp>().Send({.Url = url, .Progress = progress});
struct HttpProgress {
  std::size_t ReceivedBytes = 0;  // of the response's body
  std::size_t TotalBytes = 0;     // 0 until the server has announced the length
  bool IsAborted = false;         // set it to end the request in the next frame, as the network error AbortedError
};

inline constexpr const char* AbortedError = "Request aborted";

struct HttpRequest {
  std::string Method = "GET";
  std::string Url;
  std::vector<HttpHeader> Headers;
  std::string Body;  // raw bytes
  int Timeout = 0;   // seconds of real time, and more while the response arrives at 1 KB/s or faster; 0: none
  std::shared_ptr<HttpProgress> Progress = nullptr;
};

struct HttpResponse {
  int Status = 0;     // 0: no response
  std::string Error;  // for the log: why there is no response, or a status of 400 and above in words
  std::vector<HttpHeader> Headers;
  std::string Body;

  bool IsNetworkError() const { return Status == 0; }
  bool IsHttpError() const { return Status >= 400; }
  bool HasSucceeded() const { return Status >= 200 && Status < 300; }
  // The first header with this name, in any letter case.
  std::optional<std::string> Header(std::string_view name) const;
};

class IHttp {
 public:
  static constexpr bool IsSystem = true;

  virtual ~IHttp() = default;
  virtual Task<HttpResponse> Send(HttpRequest request) = 0;
};

// The result of a request that got no response: status 0, with the reason as its Error.
HttpResponse NetworkError(std::string reason);

// For implementations of IHttp.
std::string ValidationError(const HttpRequest& request);  // why the request can't be sent; empty when it can
std::string TimeoutError(const HttpRequest& request);
HttpResponse WithErrorText(HttpResponse response);  // fills in Error from the status, if it is empty

}  // namespace Engine
