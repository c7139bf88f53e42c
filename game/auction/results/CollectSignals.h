#pragma once

#include "game/Gavelon.h"

namespace Gavelon {

// The player begins to collect a won lot.
struct OnLotCollectStart {
  int LotIndex = 0;
};

// The lot is empty, and its profit is counted.
struct OnLotCollectAll {
  int LotIndex = 0;
};

}  // namespace Gavelon
