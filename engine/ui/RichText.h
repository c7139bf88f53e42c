#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Vector.h"
#include "engine/drawing/Canvas.h"

namespace Engine {

struct LetterStyle {
  Color color;
  bool bold = false;
  bool underline = false;
  friend bool operator==(const LetterStyle&, const LetterStyle&) = default;
};

struct StyledLetter {
  char32_t code;
  LetterStyle style;
};

// The letters of a text, in the style as its tags change it: <color=#RRGGBB[AA]>, <b>, <u>. Anything else between
// angle brackets is ordinary text.
std::vector<StyledLetter> ReadRichText(std::string_view text, const TextStyle& style);

// The text without its tags, as a player reads it.
std::string PlainText(const TextStyle& style);

}  // namespace Engine
