#pragma once

#include <boost/describe/class.hpp>
#include <string>

#include "engine/data/Encoding.h"
#include "game/Gavelon.h"

namespace Gavelon {

// An avatar as the server stores it: the body of GET and PUT /avatar/customization, and the avatar in a league's row.
struct AvatarCustomizationResponse {
  std::string dataVersion;
  std::string dataEncoding;
  std::string data;  // the avatar document in Base64; empty when the player has saved none

  // The avatar document as JSON text. Empty when there is none, or when `data` is not Base64.
  std::string AvatarJson() const { return FromBase64(data).value_or(""); }
};
BOOST_DESCRIBE_STRUCT(AvatarCustomizationResponse, (), (dataVersion, dataEncoding, data))

}  // namespace Gavelon
