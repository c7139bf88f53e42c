#pragma once

#include <compare>
#include <cstdint>

#include "game/Gavelon.h"

namespace Gavelon {

// Orders requests, responses and cache invalidations. Each Now() is later than the one before, also within one frame,
// where the clock stands still.
class LogicalTime {
 public:
  LogicalTime() = default;  // earlier than every Now()
  static LogicalTime Now() { return LogicalTime(++counter); }
  auto operator<=>(const LogicalTime&) const = default;

 private:
  explicit LogicalTime(std::uint64_t count) : tick(count) {}
  static inline std::uint64_t counter = 0;
  std::uint64_t tick = 0;
};

}  // namespace Gavelon
