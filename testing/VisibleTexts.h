#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/drawing/Canvas.h"

namespace Testing {

// The texts that a player sees now, without their tags, in drawing order. Stage.h says what counts as seen.
// Only texts that pass the filter are examined.
std::vector<std::string> VisibleTexts(const std::function<bool(const Engine::TextStyle&)>& filter);

}  // namespace Testing
