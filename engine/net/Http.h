#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Task.h"

// Requests over HTTP. Which implementation answers is the runtime's choice: the real client, or handlers in this
// process that a test watches.
//
//   HttpResponse answer = co_await System<IHttp>().Send({.Method = "GET", .Url = base + "/me", .Timeout = 15});
//   if (answer.IsNetworkError) ...
//
// Rules:
// - Sending never throws and never answers inside the call: the answer comes exactly once, on the main thread.
// - Headers go out exactly as given, in their order. Control characters in names and values are refused.
// - Nothing is retried or followed.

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
  int Timeout = 0;   // seconds; 0: none
};

struct HttpResponse {
  int Status = 0;  // 0: no answer
  bool IsNetworkError = false;
  std::string Error;  // why there is no answer, for the log
  std::vector<HttpHeader> Headers;
  std::string Body;

  bool IsHttpError() const { return Status >= 400; }
  // The first header of the name, in any letter case; empty when there is none.
  std::string_view Header(std::string_view name) const;
};

class IHttp {
 public:
  virtual ~IHttp() = default;
  virtual Task<HttpResponse> Send(HttpRequest request) = 0;
  // Whether the device has a network at all, without sending anything.
  virtual bool IsReachable() const = 0;
};

}  // namespace Engine
