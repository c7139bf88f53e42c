#pragma once

#include "engine/motion/Animator.h"
#include "engine/ui/Widgets.h"
#include "game/auction/lots/LotSignals.h"
#include "game/core/screens/AnimatedUICounter.h"

namespace Gavelon {

// The running total of what the player has collected since the label was created.
class TotalValueCollected final : public Component {
 public:
  Ref<AnimatedUICounter> counter;
  Ref<Animator> animator;

  void Enabled() override;

 private:
  void OnItemCollect(const OnCollectItemSignal& signal);

  int totalValueCollected = 0;
};

Widget& AddTotalValueCollected(WidgetParent parent, std::string name);

}  // namespace Gavelon
