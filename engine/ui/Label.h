#pragma once

#include <concepts>
#include <functional>
#include <string_view>
#include <utility>

#include "engine/ui/Widget.h"

namespace Engine {

// A text, with the rich-text tags of TextStyle.
class Label : public Widget {
 public:
  TextStyle Style;
  bool GrowsWithText = false;  // as high as its lines, however many they are

  const std::string& Text() const { return Style.text; }
  void SetText(std::string_view text) {
    if (Style.text != text) Style.text = text;
  }

  Vector2 SizeIn(Vector2 offered) const override;
  void Draw(Canvas& canvas, const Rect& bounds) override;
};

// What a label is made with: a fixed text, or a function that gives it one and may keep it up to date.
class LabelText {
 public:
  template <class Text>
    requires std::convertible_to<const Text&, std::string_view>
  LabelText(const Text& text) : fixed(text) {}
  explicit LabelText(std::function<void(Label&)> filler) : fill(std::move(filler)) {}

  void PutOn(Label& label) const { fill ? fill(label) : label.SetText(fixed); }

 private:
  std::string_view fixed;  // only looked at while the label is made
  std::function<void(Label&)> fill;
};

}  // namespace Engine
