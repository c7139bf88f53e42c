#include "game/gacha/GachaRules.h"

#include <algorithm>
#include <cmath>

namespace Gavelon {

static int PriceOfMinutes(double minutes, double gachaHcPerMinute) {
  return static_cast<int>(std::ceil(std::ceil(std::max(minutes, 0.0)) * gachaHcPerMinute));
}

bool IsReady(const GachaTimer& timer, DateTime now) {
  return timer.State == GachaTimerState::OPENING && now >= timer.Expiration;
}

int GetOpenPriceLocked(const GachaChestConfig& chest, double gachaHcPerMinute) {
  return PriceOfMinutes(chest.openTimeSeconds / 60.0, gachaHcPerMinute);
}

int GetOpenPrice(const GachaTimer& timer, const GachaChestConfig& chest, double gachaHcPerMinute, DateTime now) {
  if (timer.State == GachaTimerState::LOCKED) return GetOpenPriceLocked(chest, gachaHcPerMinute);
  return PriceOfMinutes((timer.Expiration - now).TotalMinutes(), gachaHcPerMinute);
}

}  // namespace Gavelon
