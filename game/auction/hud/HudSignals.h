#pragma once

#include <string>

#include "game/Gavelon.h"

// What the player does on the bidding HUD, which itself sends nothing to the room.

namespace Gavelon {

struct OnBidButtonClicked {};

// The player has pressed the bid button without the money for the next bid.
struct OnBidButtonClickedWithoutMoney {};

struct OnSelectEmojiSignal {
  std::string emojiId;
};

// The player presses the zoom's button, and lets it go.
struct ZoomInSignal {};
struct ZoomOutSignal {};

}  // namespace Gavelon
