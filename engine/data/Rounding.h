#pragma once

#include <cmath>
#include <concepts>
#include <cstdint>
#include <limits>

// Converts floats to integers. Values out of range are clamped, and NaN becomes 0; a plain cast would be undefined
// there.
//
//   int width = Truncate(base * 0.8f);            // 99.9 -> 99, -99.9 -> -99
//   int bonus = RoundHalfToEven(share * 100);     // 2.5 -> 2, 3.5 -> 4
//   auto milliseconds = Truncate<std::int64_t>(seconds * 1000);
//
// To match a server that computes in single precision, keep the operands float, so that the product is float too.

namespace Engine {

template <std::signed_integral Int = int, std::floating_point Float>
constexpr Int Truncate(Float number) {
  using Limits = std::numeric_limits<Int>;
  if (number != number) return 0;
  if (number >= -static_cast<Float>(Limits::min())) return Limits::max();
  if (number <= static_cast<Float>(Limits::min())) return Limits::min();
  return static_cast<Int>(number);
}

template <std::signed_integral Int = int, std::floating_point Float>
Int Floor(Float number) {
  return Truncate<Int>(std::floor(number));
}

template <std::signed_integral Int = int, std::floating_point Float>
Int Ceil(Float number) {
  return Truncate<Int>(std::ceil(number));
}

template <std::signed_integral Int = int, std::floating_point Float>
Int RoundHalfToEven(Float number) {
  return Truncate<Int>(std::nearbyint(number));
}

template <std::signed_integral Int = int, std::floating_point Float>
Int RoundHalfAwayFromZero(Float number) {
  return Truncate<Int>(std::round(number));
}

}  // namespace Engine
