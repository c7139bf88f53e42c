#pragma once

#include <string>
#include <vector>

#include "engine/core/Vector.h"
#include "engine/ui/Canvas.h"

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

// The letters of a text, styled by its tags: <color=#RRGGBB[AA]>, <b>, <u>. What is no tag is text.
std::vector<StyledLetter> ReadRichText(const TextStyle& style);

// The text without its tags, as a player reads it.
std::string PlainText(const TextStyle& style);

}  // namespace Engine
