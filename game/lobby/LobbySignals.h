#pragma once

#include "game/Gavelon.h"

namespace Gavelon {

// The city selection has opened.
struct OnOpenCitySelect {};

// The character screen has opened, or the lobby has closed it.
struct OnLobbyCharacterUIGainFocus {};
struct OnLobbyCharacterUILoseFocus {};

// The same for the catalog.
struct OnLobbyCatalogUIGainFocus {};
struct OnLobbyCatalogUILoseFocus {};

// The lobby shows its main view again, after any sub-screen.
struct OnPawnShopBackToLobbySignal {};

}  // namespace Gavelon
