#pragma once

#include <string>
#include <string_view>

#include "engine/data/DateTime.h"
#include "engine/data/Json.h"

// One call, for people who watch the services at work:
//
//   12:03:41  Xf3kq9  POST /cratewyn/v1/ads/rewarded  200  currencies.softCurrency 1000 -> 1030
//
// Texts of players, their tokens and the queries of addresses never show; a changed text shows only its name.

namespace LocalServices {

struct LogEntry {
  Engine::DateTime Time;
  std::string Player;  // the user's id; its beginning is shown
  std::string Action;  // a request's method and path, or the reason for a transaction
  int Status = 0;      // 0: there is no response
  std::string Note;    // what changed, or why it failed

  std::string Line() const;
};

// "storage, currencies.energy 5 -> 4": what differs between two records.
std::string Changes(const Engine::JsonDocument& before, const Engine::JsonDocument& after);

}  // namespace LocalServices
