#pragma once

#include "game/Gavelon.h"

namespace Gavelon {

// The city selection has opened.
struct OnOpenCitySelect {};

// The lobby shows its main view again, after any sub-screen.
struct OnPawnShopBackToLobbySignal {};

}  // namespace Gavelon
