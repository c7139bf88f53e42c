#pragma once

namespace Engine {

// How a movement spends its time: In begins slowly, Out ends slowly. Back swings past its end, Bounce falls on it.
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

// From 0 at 0 to 1 at 1; what lies between may leave that range.
float Eased(Ease ease, float progress);

}  // namespace Engine
