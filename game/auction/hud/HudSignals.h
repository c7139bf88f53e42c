#pragma once

#include <string>

#include "game/Gavelon.h"

// What the player does on the bidding HUD. The HUD sends nothing itself: the match's controller listens to these.

namespace Gavelon {

struct OnBidButtonClicked {};

// The player has pressed the bid button without the money for the next bid.
struct OnBidButtonClickedWithoutMoney {};

struct OnSelectEmojiSignal {
  std::string emojiId;
};

// The player holds the zoom control down.
struct InspectControllerZoomInSignal {};
struct InspectControllerZoomOutSignal {};

}  // namespace Gavelon
