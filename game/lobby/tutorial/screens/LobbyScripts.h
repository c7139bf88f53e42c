#pragma once

#include "game/lobby/tutorial/screens/LobbyOnboardingController.h"

namespace Gavelon {

class LobbyController;

// Adds the tutorial's director to the lobby, with his scripts and their targets.
LobbyOnboardingController& AddLobbyOnboarding(LobbyController& lobby);

}  // namespace Gavelon
