#pragma once

namespace Engine {

// Easing curves. In starts slowly and Out ends slowly; Back overshoots, and Bounce rebounds like a ball.
enum class Ease {
  Linear,
  InSine,
  OutSine,
  InOutSine,
  InQuad,
  OutQuad,
  InOutQuad,
  InCubic,
  OutCubic,
  InOutCubic,
  InBack,
  OutBack,
  InOutBack,
  InCirc,
  OutCirc,
  InBounce,
  OutBounce,
};

// Maps 0 to 0 and 1 to 1. In between, the result may leave that range.
float Eased(Ease ease, float progress);

}  // namespace Engine
