#pragma once

#include "engine/drawing/Canvas.h"

namespace Engine {

struct TextMetrics {
  Vector2 Size;      // of the lines as they are drawn, in logical units
  bool Fits = true;  // false: even at its smallest, the text ends in "…" or has a word broken in two
};

// Measures texts with the fonts that draw them: System<ITextMeasurer>(). Results don't depend on the window, and are
// cached, so widgets may measure in every frame. The game and the tests' Stage provide Texts of engine/screen/.
class ITextMeasurer {
 public:
  static constexpr bool IsSystem = true;

  // No text is wider or higher than this.
  static constexpr float MaxLength = 8192;

  virtual ~ITextMeasurer() = default;

  // How the text comes out when it is drawn into a rectangle of this size.
  virtual TextMetrics Measure(const TextStyle& style, Vector2 limit) = 0;
};

}  // namespace Engine
