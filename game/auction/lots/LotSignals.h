#pragma once

#include "engine/core/Vector.h"
#include "game/auction/room/IAuctionRoom.h"

namespace Gavelon {

// Moves the camera to a lot. In the tutorial, nothing else does.
struct MoveToNextLotSignal {
  int LotIndex = 0;
};

// ---- collecting a won lot, after the match ----

struct OnLotCollectStart {
  int LotIndex = 0;
};

// The player has picked up an item. When the last thing of a lot is an empty box, it is sent once with an empty id.
struct OnCollectItemSignal {
  Auction::ItemData Item;
  Vector3 ScreenPosition;
  bool LastItem = false;  // the lot holds nothing more
};

// Every item is collected, and every box is open.
struct OnLotCollectAll {
  int LotIndex = 0;
};

}  // namespace Gavelon
