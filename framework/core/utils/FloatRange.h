#pragma once

#include <boost/describe/class.hpp>

#include "framework/KvKit.h"

namespace KvKit {

struct FloatRange {
  float Min = 0;
  float Max = 0;
};
BOOST_DESCRIBE_STRUCT(FloatRange, (), (Min, Max))

}  // namespace KvKit
