#pragma once

#include "engine/core/Object.h"
#include "game/Gavelon.h"

namespace Gavelon {

// The introduction to the characters has closed.
struct OnCharacterOnboardingPopupClosed {};

void BuildCharacterOnboardingPopup(Object& root);

}  // namespace Gavelon
