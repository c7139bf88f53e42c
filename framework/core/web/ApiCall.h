#pragma once

#include <expected>
#include <string>
#include <vector>

#include "engine/core/Event.h"
#include "engine/data/Json.h"
#include "engine/net/Http.h"
#include "framework/KvKit.h"

namespace KvKit {

// One call to a game service. CallApi sends the base headers first, then the call's own:
//
//   auto response = co_await CallApi({.Method = "POST", .Url = url, .Headers = {{"X-Token", token}}, .Body = "{}"});
//   auto document = ReadJson(response);
//   if (!document) throw KvException("Login failure. " + document.error());
struct ApiCall {
  std::string Method = "GET";
  std::string Url;
  std::vector<HttpHeader> Headers;
  std::string Body;
  int Timeout = 30;  // seconds
};

Task<HttpResponse> CallApi(ApiCall call);

// Raised by CallApi, before its caller continues. Code that sends a token without CallApi raises them itself.
struct ApiCallEvents {
  static constexpr bool IsSystem = true;

  // A call got status 401. The argument is the call's own headers: the identity module drops the tokens among them.
  Event<const std::vector<HttpHeader>&> Unauthorized;
};

// The response's JSON document, or an error text: "Error: 500 Detail: ..." for a status outside 200 to 299, or "The
// response body is empty."
std::expected<JsonDocument, std::string> ReadJson(const HttpResponse& response);

}  // namespace KvKit
