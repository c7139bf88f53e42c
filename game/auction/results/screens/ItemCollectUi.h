#pragma once

#include "engine/core/Scenes.h"
#include "engine/motion/Animator.h"
#include "game/auction/results/CollectedItem.h"
#include "game/core/screens/RarityBadge.h"

namespace Gavelon {

// The card of a collected item: its name, its condition as stars, its rarity and its value. Junk is stamped as sold.
// Taps go through a card to the things behind it.
class ItemCollectUi final : public Component {
 public:
  static constexpr double Lifetime = 3;

  Ref<Box> face;
  Ref<Image> rays;
  Ref<Label> itemNameLabel;
  Ref<Label> itemEstimatedValue;
  Ref<RarityBadge> rarityBadge;
  Ref<Animator> starsAnimator;
  Ref<Animator> rarityAnimator;
  Ref<Animator> junkAnimator;
  Ref<Animator> itemPriceAnimator;

  void ConfigItem(const CollectedItem& item);
  // Pops up at a point of the screen, moved inside its edges, and flies to `total` when the player has had time to
  // read it. The card destroys itself.
  Task<> Play(Vector2 at, Ref<Widget> total);
  // Makes room for newer cards: it flies at once.
  void MakeWay() { readingTime = 0; }

 private:
  void InitStarsAnimator(ItemQualityState quality);
  void SetJunkItem();
  void SetRarity(const std::string& rarity);
  void FlyTo(Vector2 point);

  double readingTime = 0;
};

extern const Template ItemCollectCard;

}  // namespace Gavelon
