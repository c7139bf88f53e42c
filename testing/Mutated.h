#pragma once

#include <string>

#include "engine/data/Random.h"

namespace Testing {

// For tests of hostile input: a JSON text or URL that is cut, repeated, deeply nested or corrupted, and now and then
// unchanged.
std::string Mutated(Engine::Random& random, std::string text);

}  // namespace Testing
