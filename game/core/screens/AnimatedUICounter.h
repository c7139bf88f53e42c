#pragma once

#include <string>

#include "engine/core/Component.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Label.h"
#include "game/Gavelon.h"

namespace Gavelon {

// Shows a number in a label, and counts up or down to a new value.
//
//   coins.Init(balance);                    // immediately
//   co_await coins.UpdateValue(balance);    // counts from the number that is shown
//
// Each call ends the count that is running. A task that awaits that count resumes with TweenEnd::Killed.
class AnimatedUICounter final : public Component {
 public:
  Ref<Label> text;
  std::string format;  // "{VALUE} coins"; empty: the number alone
  double transitionDuration = 0.8;
  Ease transitionEase = Ease::OutQuad;

  void Init(int value) { SetValue(value); }
  void SetValue(int value);
  Task<TweenEnd> UpdateValue(int newValue);

 private:
  void Show(int value);

  int currentValue = 0;
  Tween count;
};

}  // namespace Gavelon
