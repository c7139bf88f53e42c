#pragma once

#include <string>

#include "engine/data/Random.h"
#include "localservices/configuration/Content.h"

namespace LocalServices {

// The avatar of a bot: a document in Base64, with parts that players can buy.
std::string RandomAvatar(Random& random, const Content& content);

}  // namespace LocalServices
