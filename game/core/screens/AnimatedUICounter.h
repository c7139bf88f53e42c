#pragma once

#include <string>

#include "engine/core/Component.h"
#include "engine/motion/Ease.h"
#include "engine/ui/Label.h"
#include "game/Gavelon.h"

namespace Gavelon {

// A number on the screen that runs up or down to its new value.
//
//   coins.Init(balance);                    // at once
//   co_await coins.UpdateValue(balance);    // ends when it has arrived; a later call goes on from the number shown
class AnimatedUICounter final : public Component {
 public:
  Ref<Label> text;
  std::string format;  // "{VALUE} coins"; empty: the number alone
  double transitionDuration = 0.8;
  Ease transitionEase = Ease::OutQuad;

  void Init(int value) { SetValue(value); }
  void SetValue(int value);
  Task<> UpdateValue(int newValue);

 private:
  int currentValue = 0;
};

}  // namespace Gavelon
