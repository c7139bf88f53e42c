#pragma once

#include <expected>
#include <string>
#include <vector>

#include "engine/core/Event.h"
#include "engine/data/Json.h"
#include "engine/net/Http.h"
#include "framework/KvKit.h"

namespace KvKit {

// One call of a game service, with the base headers first and its own after them:
//
//   auto answer = co_await CallApi({.Method = "POST", .Url = url, .Headers = {{"X-Token", token}}, .Body = "{}"});
//   auto document = ReadJson(answer);
//   if (!document) throw KvException("Login failure. " + document.error());
struct ApiCall {
  std::string Method = "GET";
  std::string Url;
  std::vector<HttpHeader> Headers;
  std::string Body;
  int Timeout = 30;  // seconds
};

Task<HttpResponse> CallApi(ApiCall call);

// Raised by CallApi, before its caller continues.
struct ApiCallEvents {
  // A call got status 401. The argument is the call's own headers: the identity module drops the tokens among them.
  Event<const std::vector<HttpHeader>&> Unauthorized;
};

// The answer's document, or why there is none: "Error: 500 Detail: ..." for anything but a status of 200 to 299, or
// "The response body is empty."
std::expected<JsonDocument, std::string> ReadJson(const HttpResponse& answer);

}  // namespace KvKit
