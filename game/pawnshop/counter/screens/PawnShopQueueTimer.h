#pragma once

#include "engine/motion/Animator.h"
#include "engine/ui/Widgets.h"
#include "game/core/screens/CountdownLabel.h"

namespace Gavelon {

// The clock on the shop's wall. It counts down until the next customer comes.
class PawnShopQueueTimer final : public Component {
 public:
  Ref<CountdownLabel> countdown;
  Ref<Animator> clockTextAnimator;
  Ref<Object> secondHand;

  Event<> OnFinishTimer;  // also raised within UpdateTimer, when the time has passed already

  void Created() override;

  void UpdateTimer(DateTime timerEnd);
  void StopTimer();  // nobody else is on the way, and the clock says so
  bool IsTimerSet() const { return countdown->IsRunning(); }

 private:
  Task<> BlinkForAMoment();

  Task<> blinking;
};

PawnShopQueueTimer& AddQueueTimer(WidgetParent parent);

}  // namespace Gavelon
