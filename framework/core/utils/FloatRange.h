/*
 * Holds two bounds that convert implicitly from and to a Vector2, with x as Min and y as Max; they
 * are stored as given, so Min may be greater than Max.
 */
#pragma once

#include <boost/describe/class.hpp>

#include "engine/core/Vector.h"
#include "framework/KvKit.h"

namespace KvKit {

struct FloatRange {
  FloatRange() = default;
  FloatRange(float min, float max) : Min(min), Max(max) {}
  FloatRange(Vector2 vector) : FloatRange(vector.x, vector.y) {}
  operator Vector2() const { return {Min, Max}; }

  float Min = 0;
  float Max = 0;
};
BOOST_DESCRIBE_STRUCT(FloatRange, (), (Min, Max))

}  // namespace KvKit
