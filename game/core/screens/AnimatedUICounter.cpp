#include "game/core/screens/AnimatedUICounter.h"

#include "engine/data/Text.h"

namespace Gavelon {

void AnimatedUICounter::SetValue(int value) {
  count.Kill();
  Show(value);
}

Task<TweenEnd> AnimatedUICounter::UpdateValue(int newValue) {
  count.Kill();
  count = TweenValue(*this, currentValue, newValue, transitionDuration, [this](int value) { Show(value); });
  return count.SetEase(transitionEase).Ended();
}

void AnimatedUICounter::Show(int value) {
  currentValue = value;
  const std::string number = std::to_string(value);
  text->SetText(format.empty() ? number : Replace(format, "{VALUE}", number));
}

}  // namespace Gavelon
