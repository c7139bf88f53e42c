#pragma once

#include <string>

#include "engine/data/Random.h"
#include "localservices/configuration/Content.h"

namespace LocalServices {

// The avatar of a bot: a document in Base64, without the parts that must be won.
std::string RandomAvatar(Random& random, const Content& content);

}  // namespace LocalServices
