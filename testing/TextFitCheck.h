#pragma once

#include <cstdint>
#include <string>
#include <unordered_set>

#include "engine/ui/Widget.h"

namespace Testing {

// Fails the running test when one of our texts doesn't fit its label, or a placeholder its input. A localized widget is
// tried in every language. Text without tags is what players wrote, and may be cut. Text that never shrinks is a
// listing, which may break long words.
class TextFitCheck {
 public:
  // Cheap enough for every frame: each text is checked, and reported, once for each size of its widget.
  void Check(Engine::Widget& widget);

 private:
  void CheckText(Engine::Widget& widget, Engine::TextStyle& style);

  std::unordered_set<std::uint64_t> checked;
};

}  // namespace Testing
