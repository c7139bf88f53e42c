#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/screen/Fonts.h"
#include "engine/ui/RichText.h"

namespace Engine {

// Letters of one style, face and direction, which are drawn in one call.
struct TextRun {
  LetterStyle style;
  int face = 0;
  std::string text;
};

// A text, broken into lines that fit a rectangle. All lengths are logical units, so lines break at the same words in
// every window and in tests.
struct TextLayout {
  using Line = std::vector<TextRun>;  // from left to right
  static constexpr float lineSpacing = 1.3f;

  std::vector<Line> lines;
  float fontSize = 0;
  float width = 0;   // of the longest line
  bool fits = true;  // see TextMetrics

  float LineHeight() const { return fontSize * lineSpacing; }
};

// Wraps the text, shrinks it and cuts it, as far as its style allows and the limit requires.
TextLayout LayOutText(Fonts& fonts, const TextStyle& style, Vector2 limit);

// The start of the text that LayOutText reads: well over what the limit can hold. The rest costs nothing.
std::string_view PartThatMayFit(const TextStyle& style, Vector2 limit);

}  // namespace Engine
