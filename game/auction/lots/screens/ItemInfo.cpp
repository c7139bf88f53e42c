/*
 * Derives the speed of an item's collect animation and its number of coins from the price.
 */
#include "game/auction/lots/screens/ItemInfo.h"

#include <algorithm>

#include "engine/ui/ParticleBurst.h"

namespace Gavelon {

static BurstStyle MoneyParticles(int price) {
  BurstStyle style = Bursts::Fountain;
  // A price of 250 gives 25 coins, if the fountain has that many; below 20 it is one.
  style.count = std::clamp(price / 10, 1, style.count);
  style.size = 90;
  style.spread = 80;
  style.emission = 0.15f;
  return style;
}

// A factor for the speed, not the length: the state "Collect" of 0.6 s takes 0.39 s at a price of
// 100, and 1.8 s at 2000.
float ItemInfo::GetCollectTimeScale() const {
  if (price < 150) return 1 / 0.65f;
  if (price < 500) return 1;
  return price < 1500 ? 0.5f : 1 / 3.f;
}

void ItemInfo::PlayCollectAnimation(float timeScale, std::string_view trigger) {
  ItemAnimator->Speed = timeScale;
  ItemAnimator->SetTrigger(trigger);
  PlayBurst(*this, "coin", MoneyParticles(price));
}

}  // namespace Gavelon
