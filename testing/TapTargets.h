#pragma once

#include <vector>

#include "engine/ui/Widget.h"

namespace Testing {

// Whether a finger that touches the middle of the widget would tap it.
bool IsWithinReach(const Engine::Widget& widget);

// The shown widgets that react to taps, including those that are covered or not interactable: see IsWithinReach.
std::vector<Engine::Widget*> TapTargets();

}  // namespace Testing
