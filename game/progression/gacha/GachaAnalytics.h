#pragma once

#include <vector>

#include "game/progression/gacha/GachaRecords.h"

// The analytics events of chests.

namespace Gavelon {

void LogGachaUnlocked(const GachaTimer& timer, const std::vector<GachaTimer>& slots);

// The opening of a chest that was one of `stash` of its type, or pending.
void LogGachaOpen(const GachaOpenResponse& opened, int stash = 0);
// The opening of a chest in a slot for this price in gems. `timer` is as it was before.
void LogGachaTimerOpen(const GachaOpenResponse& opened, const GachaTimer& timer, int price);

// A new rank has brought a chest.
void LogGachaCaught(int stash);

}  // namespace Gavelon
