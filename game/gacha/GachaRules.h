#pragma once

#include "game/gacha/GachaRecords.h"

// The rules of chests: plain functions of records and a time.

namespace Gavelon {

// Whether the chest can be opened for free.
bool IsReady(const GachaTimer& timer, DateTime now);

// What opening at once costs, in gems: a share for each minute that has begun. A ready chest costs nothing.
int GetOpenPriceLocked(const GachaChestConfig& chest, double gachaHcPerMinute);
int GetOpenPrice(const GachaTimer& timer, const GachaChestConfig& chest, double gachaHcPerMinute, DateTime now);

}  // namespace Gavelon
