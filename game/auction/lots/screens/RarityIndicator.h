#pragma once

#include "engine/motion/Animator.h"
#include "game/core/screens/RarityBadge.h"

// The label that rises over an item when a highlight skill marks it, and names its rarity.
//
//   RarityIndicator& indicator = AddRarityIndicator(prop);
//   co_await indicator.ShowRarity(item.Rarity);
//   indicator.DestroyComponent();  // the label fades out by itself

namespace Gavelon {

class RarityIndicator final : public Component {
 public:
  Ref<Animator> inOutAnimator;
  Ref<Animator> rarityAnimator;
  Ref<RarityBadge> rarityText;
  int DelayMilliseconds = 500;

  // Finishes when the label starts to fade.
  Task<> ShowRarity(std::string rarity);
};

// It stands on the upper edge of the parent, as large as a RarityBadge, and is invisible until ShowRarity.
RarityIndicator& AddRarityIndicator(WidgetParent parent);

}  // namespace Gavelon
