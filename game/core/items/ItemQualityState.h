#pragma once

#include <boost/describe/enum.hpp>

#include "game/Gavelon.h"

namespace Gavelon {

// The condition of an owned item.
enum class ItemQualityState { OLD = 1, WORN = 2, NEW = 3 };
BOOST_DESCRIBE_ENUM(ItemQualityState, OLD, WORN, NEW)

}  // namespace Gavelon
