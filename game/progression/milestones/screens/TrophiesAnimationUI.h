#pragma once

#include "engine/data/Random.h"
#include "engine/motion/Animator.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Widgets.h"
#include "game/core/screens/AnimatedUICounter.h"

namespace Gavelon {

// Shows the number of earned trophies in the middle of the screen. Up to ten icons then jump out of it and fly to their
// counter. It covers its screen, and lets taps through.
class TrophiesAnimationUI final : public Widget {
 public:
  static constexpr int MostIcons = 10;

  Ref<Widget> destination;
  Ref<Widget> groupTrophies;  // the icons start at its position
  Ref<AnimatedUICounter> amountTxt;
  Ref<Animator> trophyShowAnimator;  // optional
  double fadeAnimationTime = 1;
  double delayBetweenTrophies = 0.3;  // the icons start at random within this time

  Task<> Play(int trophies);

 private:
  Tween ShowGroupTrophies(int trophies);
  Tween HideGroupTrophies() { return FadeGroupTo(0); }
  Tween FadeGroupTo(float alpha);
  Tween ShowTrophiesAnimation(int amount);
  Vector2 MiddleOf(const Widget& widget) const;

  Random random;
};

TrophiesAnimationUI& AddTrophiesAnimation(Object& root, Widget& destination);

}  // namespace Gavelon
