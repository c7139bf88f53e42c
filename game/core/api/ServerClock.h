#pragma once

#include <optional>

#include "engine/core/Clock.h"
#include "engine/core/Runtime.h"
#include "game/Gavelon.h"

namespace Gavelon {

// What time it is on the server. Everything that the server dates is compared with it: the end of a chest, a sale, an
// offer, an event or a season.
//
//   if (chest.Expiration <= System<ServerClock>().UtcNow()) ShowReady();
//
// - It goes on from the date of the newest response, whatever the player does to the device's date and time zone.
// - Keep such a date in UTC, and convert it only to show it.
class ServerClock {
 public:
  static constexpr bool IsSystem = true;

  // Until the first response, the device's date.
  DateTime UtcNow() const {
    const auto& device = System<Clock>();
    return last ? last->Date + TimeSpan::FromSeconds(device.SteadyTime() - last->ReceivedAt) : device.UtcNow();
  }

  // The date of a response that has just arrived.
  void Set(DateTime date) { last = {date.ToUtc(), System<Clock>().SteadyTime()}; }
  bool IsSet() const { return last.has_value(); }

 private:
  struct Reading {
    DateTime Date;
    double ReceivedAt = 0;  // Clock::SteadyTime
  };
  std::optional<Reading> last;
};

}  // namespace Gavelon
