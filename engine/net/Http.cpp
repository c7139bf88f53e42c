/*
 * Checks requests before they are sent and puts failures into words, for the implementations of
 * IHttp. ValidationError returns the first problem it finds, and NetworkError turns such a reason
 * into a response whose status stays 0. WithErrorText words the failures that have no text yet.
 */
#include "engine/net/Http.h"

#include <algorithm>

#include "engine/core/PlatformInfo.h"
#include "engine/core/Runtime.h"
#include "engine/data/Text.h"

namespace Engine {

namespace {

bool IsHeaderName(std::string_view name) {
  constexpr std::string_view Allowed = "abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ0123456789!#$%&'*+-.^_`|~";
  return !name.empty() && name.find_first_not_of(Allowed) == std::string_view::npos;
}

bool HasControlCharacter(std::string_view value) {
  // The unsigned parameter matters: as negative chars, the bytes of UTF-8 text from 0x80 up would
  // count as control characters.
  return std::ranges::any_of(value, [](unsigned char c) { return (c < ' ' && c != '\t') || c == 0x7F; });
}

bool IsWebAddress(std::string_view url) {
  const std::string_view scheme = url.substr(0, url.find("://"));
  return scheme.size() + 3 < url.size() && (EqualsIgnoreCase(scheme, "http") || EqualsIgnoreCase(scheme, "https"));
}

}  // namespace

std::optional<std::string> HttpResponse::Header(std::string_view name) const {
  for (const HttpHeader& header : Headers)
    if (EqualsIgnoreCase(header.Name, name)) return header.Value;
  return std::nullopt;
}

std::string ValidationError(const HttpRequest& request) {
  if (!System<PlatformInfo>().HasNetwork) return "The device has no network";
  if (!IsWebAddress(request.Url)) return "The address isn't one of http or https";
  if (!IsHeaderName(request.Method)) return "The method isn't a word";
  for (const HttpHeader& header : request.Headers) {
    if (!IsHeaderName(header.Name)) return "A header's name has characters that may not stand there";
    if (HasControlCharacter(header.Value)) return "The header " + header.Name + " has a line break or the like";
  }
  return {};
}

std::string TimeoutError(const HttpRequest& request) {
  return "No response within " + std::to_string(request.Timeout) + " seconds";
}

HttpResponse NetworkError(std::string reason) { return {.Error = std::move(reason)}; }

HttpResponse WithErrorText(HttpResponse response) {
  if (response.Error.empty()) {
    if (response.IsNetworkError()) response.Error = "The connection ended without a response";
    // A status such as 302 matches neither check, so its Error stays empty.
    if (response.IsHttpError()) response.Error = "HTTP status " + std::to_string(response.Status);
  }
  return response;
}

}  // namespace Engine
