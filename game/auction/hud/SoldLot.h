#pragma once

#include <optional>

#include "game/auction/room/IAuctionRoom.h"

namespace Gavelon {

// The lot that was sold last, from its sale until the next lot opens. The server moves on right after a sale, so this
// is mostly the lot before the current one.
inline std::optional<int> JustSoldLot(const IAuctionRoom& room) {
  const int current = room.GetCurrentLotIndex();
  if (room.GetCurrentLotStatus() == LotStatus::FINISHED) return current;
  if (room.GetCurrentLotStatus() == LotStatus::WAITING && current > 0) return current - 1;
  return std::nullopt;
}

}  // namespace Gavelon
