#pragma once

#include "engine/motion/Tween.h"
#include "engine/ui/Widgets.h"
#include "game/Gavelon.h"

// A radial clock, for the cooldown of a power and the duration of an effect.
//
//   MaskedClock& clock = AddMaskedClock(slot, "Cooldown", "Powers/ring");
//   clock.StartCountDown(15'000, 1).Play();  // fills up
//   co_await clock.StartCountDown(4000, 0);  // empties

namespace Gavelon {

class MaskedClock final : public Component {
 public:
  Ref<Image> clockMask;

  // Returns the paused tween of the fill, and kills the previous one. A countdown to 0 starts full, any other empty.
  // It lasts the whole seconds of `timeMs`.
  Tween StartCountDown(int timeMs, float endValue);
  void SetFill(float amount) { clockMask->Style.fillAmount = amount; }

 private:
  Tween currentTween;
};

// The clock fills its parent, and starts empty.
MaskedClock& AddMaskedClock(WidgetParent parent, std::string name, std::string_view pictureKey);

}  // namespace Gavelon
