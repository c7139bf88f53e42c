#pragma once

#include "engine/motion/Tween.h"
#include "engine/ui/Widgets.h"
#include "game/core/config/RewardConfig.h"

namespace Gavelon {

// A card that shows a reward of a chest on its face. It lies on its face until Flip.
class GachaRewardCard final : public Widget {
 public:
  static constexpr Vector2 CardSize{520, 720};

  Ref<Widget> face, back;
  Theme::Shade shade;  // its colour, which says what it is worth
  bool isPrecious = false;

  void Rise(Vector2 from);  // from a point relative to its place
  Tween Flip();
  void Leave();  // upwards; destroys the card
};

GachaRewardCard& AddGachaRewardCard(WidgetParent parent, const RewardConfig& reward);

}  // namespace Gavelon
