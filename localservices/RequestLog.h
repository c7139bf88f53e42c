#pragma once

#include <string>
#include <string_view>

#include "engine/data/DateTime.h"
#include "engine/data/Json.h"

// The log of the local services has one line for each request:
//
//   12:03:41  Xf3kq9  POST /cratewyn/v1/ads/rewarded  200  currencies.softCurrency 1000 -> 1030
//
// It never contains players' texts, tokens or the queries of URLs. Of a changed text it shows only the member's name.

namespace LocalServices {

struct LogEntry {
  Engine::DateTime Time;
  std::string Player;  // the user's id; the line shows its first characters
  std::string Action;  // a request's method and path, or the reason for a transaction
  int Status = 0;      // 0: there is no response
  std::string Note;    // what changed, or why the request failed

  std::string Line() const;
};

// A client's text as part of one line: everything but printable ASCII is replaced, and the length is limited.
std::string Sanitized(std::string_view text, std::size_t maxLength);

// The differences between two records, such as "storage, currencies.energy 5 -> 4".
std::string Changes(const Engine::JsonDocument& before, const Engine::JsonDocument& after);

}  // namespace LocalServices
