#pragma once

#include <concepts>
#include <functional>
#include <optional>
#include <string_view>
#include <utility>

#include "engine/ui/Widget.h"

namespace Engine {

// A widget that shows a text, with the rich-text tags of TextStyle. A text that is too long wraps, then shrinks, and at
// last ends in "…". For a label that is as wide as its text, see IconLabel.
class Label : public Widget {
 public:
  TextStyle Style;
  bool GrowsWithText = false;  // the height follows the measured lines, and Size.y is ignored
  // The colour while the label's button isn't interactable. The text then has no outline: the button's face is pale.
  std::optional<Color> DisabledColor;

  const std::string& Text() const { return Style.text; }
  void SetText(std::string_view text) {
    if (Style.text != text) Style.text = text;
  }

  Vector2 SizeIn(Vector2 offered) const override;
  void Draw(Canvas& canvas, const Rect& bounds) override;
};

// The text argument of the functions in Widgets.h: a fixed text, or a callback that sets the text of the new label and
// may keep it up to date, as Localized does.
class LabelText {
 public:
  template <class Text>
    requires std::convertible_to<const Text&, std::string_view>
  LabelText(const Text& text) : fixed(text) {}
  explicit LabelText(std::function<void(Label&)> callback) : fill(std::move(callback)) {}

  void PutOn(Label& label) const { fill ? fill(label) : label.SetText(fixed); }

 private:
  std::string_view fixed;  // not copied, so don't keep a LabelText
  std::function<void(Label&)> fill;
};

}  // namespace Engine
