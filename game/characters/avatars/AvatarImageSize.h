#pragma once

#include <boost/describe/enum.hpp>

#include "game/Gavelon.h"

namespace Gavelon {

enum class AvatarImageSize {
  FULL,    // the whole figure, with its feet on the lower edge
  MEDIUM,  // head and chest
  ZOOM,    // the face
};
BOOST_DESCRIBE_ENUM(AvatarImageSize, FULL, MEDIUM, ZOOM)

}  // namespace Gavelon
