#pragma once

#include <array>
#include <cstdint>

#include "game/Gavelon.h"

namespace Gavelon {

// The generator of a lot's layout: Knuth's subtractive method. The server sends only a seed, and every client must get
// the same draws from it, so nothing here may change.
class LayoutRandom {
 public:
  explicit LayoutRandom(std::int32_t seed);

  std::int32_t Draw();  // 0 <= x < 2147483647
  double NextDouble();  // 0 <= x < 1
  int Next(int max) { return Next(0, max); }
  int Next(int min, int max);  // min <= x < max

 private:
  std::array<std::int32_t, 56> seedArray{};  // the first slot is unused
  std::size_t inext = 0;
  std::size_t inextp = 21;
};

}  // namespace Gavelon
