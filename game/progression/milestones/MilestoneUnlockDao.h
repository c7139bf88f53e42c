#pragma once

#include <boost/describe/class.hpp>
#include <string>
#include <string_view>

#include "game/Gavelon.h"

namespace Gavelon {

// A row of the client database: whether the player has seen a feature's unlock animation on this device.
struct MilestoneUnlockDao {
  std::string Id;  // lower case
  bool HasShown = false;

  static constexpr std::string_view PrimaryKey = "Id";
};
BOOST_DESCRIBE_STRUCT(MilestoneUnlockDao, (), (Id, HasShown))

}  // namespace Gavelon
