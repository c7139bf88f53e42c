#include "game/core/screens/AnimatedUICounter.h"

#include "engine/data/Text.h"
#include "engine/motion/Tween.h"

namespace Gavelon {

void AnimatedUICounter::SetValue(int value) {
  currentValue = value;
  const std::string number = std::to_string(value);
  text->SetText(format.empty() ? number : Replace(format, "{VALUE}", number));
}

Task<> AnimatedUICounter::UpdateValue(int newValue) {
  KillTweens(*this);
  co_await TweenValue(*this, currentValue, newValue, transitionDuration, [this](int value) {
    SetValue(value);
  }).SetEase(transitionEase);
}

}  // namespace Gavelon
