#include "game/startup/screens/LoadingBar.h"

#include <algorithm>

#include "engine/core/Clock.h"
#include "engine/core/Runtime.h"
#include "engine/ui/Slider.h"

namespace Gavelon {

void LoadingBar::Update() {
  constexpr float glide = 2, creep = 0.01f;  // per second: in bar lengths, and as a share of the rest of the bar
  Slider& bar = *GetObject().Get<Slider>();
  const float seconds = static_cast<float>(System<Clock>().Delta()), shown = bar.Value();
  bar.SetValue(std::max(std::min(Reached, shown + glide * seconds), shown + (1 - shown) * creep * seconds));
}

}  // namespace Gavelon
