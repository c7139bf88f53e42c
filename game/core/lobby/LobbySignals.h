#pragma once

#include "game/Gavelon.h"

namespace Gavelon {

// The lobby starts to connect to a match.
struct OnAuctionOpen {};

// The city selection has opened.
struct OnOpenCitySelect {};

// The character screen has opened, or the lobby has closed it.
struct OnLobbyCharacterUIGainFocus {};
struct OnLobbyCharacterUILoseFocus {};

// The same for the catalog.
struct OnLobbyCatalogUIGainFocus {};
struct OnLobbyCatalogUILoseFocus {};

// The same for the pawn shop's counter.
struct OnLobbyPawnShopGainFocus {};
struct OnLobbyPawnShopLoseFocus {};

// On the SignalBoard: a request of the pawn shop has failed, and the game has been loaded again. The lobby opens the
// shop.
struct ReopenPawnShopSignal {};

// The lobby shows its main view again, after any sub-screen.
struct OnPawnShopBackToLobbySignal {};

}  // namespace Gavelon
