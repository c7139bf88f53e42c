#pragma once

#include <algorithm>

#include "engine/drawing/Canvas.h"

namespace Engine {

// The screen in logical units. It is always 1080 wide; its height follows the shape of the window, from 9 : 16 to
// 9 : 21. A window of any other shape shows the nearest of these, between two bars.
struct Display {
  static constexpr bool IsSystem = true;

  static constexpr float Width = 1080, MinHeight = 1920, MaxHeight = 2520;

  Vector2 Size{Width, MinHeight};
  Rect SafeArea{0, 0, Width, MinHeight};  // the part that no notch or rounded corner covers
  Vector2 Pixels{Width, MinHeight};       // the device's screen or the window, with its bars

  Rect Bounds() const { return {0, 0, Size.x, Size.y}; }
  float AspectRatio() const { return Pixels.x / Pixels.y; }

  // Takes the shape of a window of this many pixels. A window has no notch, so all of it is safe.
  void FitToWindow(Vector2 pixels) {
    Pixels = {std::max(pixels.x, 1.0f), std::max(pixels.y, 1.0f)};
    Size = {Width, std::clamp(Width * Pixels.y / Pixels.x, MinHeight, MaxHeight)};
    SafeArea = Bounds();
  }
};

}  // namespace Engine
