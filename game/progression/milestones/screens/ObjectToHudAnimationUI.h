#pragma once

#include "engine/data/Random.h"
#include "engine/motion/Tween.h"
#include "framework/core/utils/FloatRange.h"
#include "game/Gavelon.h"

namespace Gavelon {

// Makes its object an icon that grows, jumps aside, flies to a counter, shrinks there and destroys itself. Times are in
// seconds, and positions are those of the object, relative to its anchor.
//
//   auto& icon = AddImage(layer, "Coin", "coin").GetObject().Add<ObjectToHudAnimationUI>();
//   icon.SetupPositions(origin, target);
//   co_await icon.Play(random);
class ObjectToHudAnimationUI final : public Component {
 public:
  double fadeInDelay = 0.1;
  double fadeInTime = 0.5;
  double fadeOutTime = 0.5;
  bool shouldJump = true;
  Ease easeType = Ease::InCubic;  // of the flight
  double transitionToHudTime = 0.7;
  double transitionToHudDelay = 0.5;
  FloatRange scaleRange{0.75f, 1.1f};
  FloatRange jumpHorizontalRange{60, 400};
  FloatRange jumpVerticalRange{-380, -180};  // where it lands, relative to its start
  float jumpHeight = 180;
  double jumpDuration = 0.8;

  void SetupPositions(Vector2 originPos, Vector2 target);
  Sequence Play(Random& random);

 private:
  Sequence CreateJumpTween(Random& random);

  Vector2 targetPos;
};

}  // namespace Gavelon
