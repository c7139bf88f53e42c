#pragma once

#include <span>

#include "game/startup/LoadingSteps.h"

namespace Gavelon {

// All steps from the router to the lobby, in order. A feature adds its own to the table in loading.cpp, and its effect
// to the test LoadingTest.EveryStepHasItsEffect.
std::span<const LoadingStep> LoadingSteps();

}  // namespace Gavelon
