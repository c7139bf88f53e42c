#pragma once

#include "engine/motion/Animator.h"
#include "engine/ui/Widgets.h"
#include "game/core/screens/AnimatedUICounter.h"

namespace Gavelon {

// Money that the player has just earned: it counts up over the screen, in a burst of notes.
//
//   claimAnim = AddClaimAnimView(root);    // last, so that it covers the rest
//   co_await claimAnim->Play(1250);        // 1.9 s
//
// Taps go through it. A further play counts to its own amount, and the view stays until the last one has ended.
class ClaimAnimView final : public Component {
 public:
  Ref<Object> view;
  Ref<Animator> animator;
  Ref<AnimatedUICounter> scValue;

  Task<> Play(int sc);

 private:
  int plays = 0;
};

ClaimAnimView& AddClaimAnimView(WidgetParent root);

}  // namespace Gavelon
