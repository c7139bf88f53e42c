#include "game/auction/powers/screens/MaskedClock.h"

#include <cmath>

namespace Gavelon {

Tween MaskedClock::StartCountDown(int timeMs, float endValue) {
  const float start = std::abs(endValue) < 0.0001f ? 1 : 0;
  const int wholeSeconds = timeMs / 1000;
  SetFill(start);
  currentTween.Kill();
  currentTween = TweenValue(*this, start, endValue, wholeSeconds, [this](float amount) { SetFill(amount); });
  currentTween.SetEase(Ease::Linear).Pause();
  return currentTween;
}

MaskedClock& AddMaskedClock(WidgetParent parent, std::string name, std::string_view pictureKey) {
  Image& mask = AddImage(parent, std::move(name), pictureKey).Filling();
  mask.Style.fill = FillDirection::Radial;
  auto& clock = mask.GetObject().Add<MaskedClock>();
  clock.clockMask = mask;
  clock.SetFill(0);
  return clock;
}

}  // namespace Gavelon
