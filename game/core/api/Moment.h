#pragma once

#include <compare>
#include <cstdint>

#include "game/Gavelon.h"

namespace Gavelon {

// A place in the order of what the game asks its services and of what happens meanwhile. Clocks can't tell: much of it
// falls into one frame.
class Moment {
 public:
  Moment() = default;  // before everything
  static Moment Now() { return Moment(++last); }
  auto operator<=>(const Moment&) const = default;

 private:
  explicit Moment(std::uint64_t position) : place(position) {}
  static inline std::uint64_t last = 0;
  std::uint64_t place = 0;
};

}  // namespace Gavelon
