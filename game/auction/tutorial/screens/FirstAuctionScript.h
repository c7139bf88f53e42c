#pragma once

#include "game/onboarding/screens/TutorialScript.h"

namespace Gavelon {

// What happens in the first auction, and what the player is to do.
void WriteFirstAuction(TutorialScript& script);

}  // namespace Gavelon
