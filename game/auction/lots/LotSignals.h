#pragma once

#include "engine/core/Vector.h"
#include "game/auction/room/IAuctionRoom.h"

namespace Gavelon {

// Moves the camera to a lot. In the tutorial, nothing else does.
struct MoveToNextLotSignal {
  int LotIndex = 0;
};

// After the match, the player has picked up an item of a won lot. When the last thing of a lot is an empty box, it is
// sent once with an empty id.
struct OnCollectItemSignal {
  Auction::ItemData Item;
  Vector3 ScreenPosition;
  bool LastItem = false;  // the lot holds nothing more
};

}  // namespace Gavelon
