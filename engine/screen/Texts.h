#pragma once

#include <cstdint>
#include <unordered_map>

#include "engine/drawing/Pixels.h"
#include "engine/screen/TextLayout.h"
#include "engine/screen/Textures.h"
#include "engine/ui/TextMeasurer.h"

namespace Engine {

// Measures texts, and draws them into pixels. Both use the same TextLayout, so a text is drawn as it was measured.
// It needs no window.
class Texts final : public ITextMeasurer {
 public:
  TextMetrics Measure(const TextStyle& style, Vector2 limit) override;

  // The text as it fits into the limit, with a margin around it. `scale` is pixels per logical unit.
  Pixels Draw(const TextStyle& style, Vector2 limit, float scale);
  static int MarginOf(const TextStyle& style, float scale);

  // A cache key of everything that the layout depends on. Its cost is bounded by the limit, not by the text.
  static StyleHash LayoutHash(const TextStyle& style, Vector2 limit);

 private:
  // Outlined letters are drawn in two passes: the outlines, then the letters, which turn golden towards the bottom.
  struct Pass {
    int fontSize = 0;  // in pixels
    int outline = 0;
    bool isGolden = false;
  };

  int WidthOf(const TextLayout::Line& line, int fontSize);
  int WidthOf(const TextLayout& layout, int fontSize);
  void DrawLines(Pixels& pixels, const TextLayout& layout, const TextStyle& style, float scale, Pass pass);
  void DrawRun(Pixels& pixels, const TextRun& run, int x, int baseline, Pass pass);

  Fonts fonts;
  std::unordered_map<std::uint64_t, TextMetrics> measured;
};

}  // namespace Engine
