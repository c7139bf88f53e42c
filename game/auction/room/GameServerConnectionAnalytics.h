/*
 * Sends one named event per connection outcome through the shared KvAnalytics instance and keeps
 * no state itself.
 */
#pragma once

#include <string>

#include "framework/core/analytics/KvAnalytics.h"
#include "game/Gavelon.h"

namespace Gavelon {

// The analytics events of connecting to a match.
struct GameServerConnectionAnalytics {
  static void LogReconnectionStatusSuccess() { KvAnalytics::Instance().SendEvent("match_successfully_reconnected"); }
  static void LogReconnectionStatusFail() { KvAnalytics::Instance().SendEvent("match_failed_to_reconnect"); }
  // Unlike the two reconnection events, this one carries a parameter, so the error text goes out
  // as given.
  static void LogConnectionStatusFail(const std::string& error) {
    KvAnalytics::Instance().SendEvent("match_failed_to_connect", {{"error_message", error}});
  }
};

}  // namespace Gavelon
