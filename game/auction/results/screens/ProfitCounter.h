#pragma once

#include <vector>

#include "engine/motion/Animator.h"
#include "engine/ui/Widgets.h"
#include "game/Gavelon.h"

// A slot machine for the profit of a lot. Its digits spin, stop one by one from the units up, and then turn green for
// a gain, or red with a minus sign for a loss.
//
//   ProfitCounter& counter = AddProfitCounter(panel, "Profit");
//   counter.SetProfit(-250);
//   counter.StartCounter();

namespace Gavelon {

// One reel. Its animator has the triggers "Spin" and "Stop", and the digit to stop on as the parameter "Value".
class NumberSlot final : public Box {
 public:
  Ref<Animator> animator;
  Ref<Label> digit;

  void Update() override;
};

// It has five slots, and adds more for a longer number. Five slots measure 630 x 190.
class ProfitCounter final : public Stack {
 public:
  std::vector<Ref<NumberSlot>> NumberSlots;  // the units first
  Ref<Label> minusSign;
  double LoopDuration = 1;
  double IntervalDuration = 0.25;
  double NegativeRevealTime = 0.1;

  // Also ends a count that is running, and resets the colours and the sign.
  void SetProfit(int profitAmmount);
  void StartCounter();

 private:
  Task<> TriggerStop();
  void ColorDigits(Color color, float outline);

  int ProfitTotal = 0;
  size_t digitCount = 1;
  TaskGroup counting;
};

ProfitCounter& AddProfitCounter(WidgetParent parent, std::string name);

}  // namespace Gavelon
