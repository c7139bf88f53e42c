#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "game/Gavelon.h"

namespace Gavelon {

// The language that is `increment` places after the current one. The last one is followed by the first.
std::string NextLanguage(const std::vector<std::string>& languages, std::string_view current, int increment);

}  // namespace Gavelon
