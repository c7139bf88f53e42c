#pragma once

#include <algorithm>
#include <cmath>
#include <concepts>
#include <limits>

#include "framework/KvKit.h"

namespace KvKit {

// Whether two numbers differ by less than a millionth of the larger one. The tolerance is relative, so next to nothing
// is approximately 0.
template <std::floating_point Float>
bool Approximately(Float a, Float b) {
  constexpr Float smallest = 8 * std::numeric_limits<float>::denorm_min();
  return std::abs(b - a) < std::max(Float(1e-6) * std::max(std::abs(a), std::abs(b)), smallest);
}

}  // namespace KvKit
