#pragma once

#include <string_view>

#include "engine/motion/Animator.h"
#include "game/Gavelon.h"

namespace Gavelon {

// How an item leaves its lot: the more it is worth, the longer it hangs in the air, and the more coins it scatters.
class ItemInfo final : public Component {
 public:
  Ref<Animator> ItemAnimator;
  int price = 0;

  float GetCollectTimeScale() const;
  void PlayCollectAnimation(float timeScale, std::string_view trigger = "Collect");
};

}  // namespace Gavelon
