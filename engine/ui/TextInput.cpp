/*
 * Edits and draws a line of text that is stored in Style.text itself. Insert and RemoveLast build
 * the new text and pass it to SetText, which applies the limit, ends the selection and raises
 * Changed only for a real difference. The focus is kept by Input, which is asked for it whenever
 * it matters.
 */
#include "engine/ui/TextInput.h"

#include <algorithm>
#include <cmath>

#include "engine/core/Clock.h"
#include "engine/core/Runtime.h"
#include "engine/data/Text.h"
#include "engine/ui/TextMeasurer.h"

namespace Engine {

Rect TextInput::TextBounds(const Rect& bounds) {
  constexpr float margin = 32;
  return {bounds.x + margin, bounds.y, bounds.width - 2 * margin, bounds.height};
}

void TextInput::SetText(std::string_view text) {
  // Comes before the early return, so setting the same text also ends the selection.
  isSelected = false;
  if (CharacterLimit > 0) text = FirstCharacters(text, static_cast<size_t>(CharacterLimit));
  if (Style.text == text) return;
  Style.text = text;
  Changed(Style.text);
}

void TextInput::Insert(std::string_view typed) {
  std::string letters;
  // Drops control characters such as line breaks. Without the cast, the bytes of UTF-8 letters
  // could be negative as char and would be dropped too.
  std::ranges::copy_if(typed, std::back_inserter(letters), [](char c) { return static_cast<unsigned char>(c) >= ' '; });
  // Also covers input of which nothing is left after filtering: the text and its selection stay.
  if (isSelected && letters.find_first_not_of(' ') == std::string::npos) return;
  SetText(isSelected ? letters : Style.text + letters);
}

void TextInput::RemoveLast() {
  // The count is unsigned, so it is raised to at least 1 before subtracting; an empty text stays
  // empty instead of wrapping round to a huge length.
  SetText(FirstCharacters(Style.text, std::max<size_t>(CharacterCount(Style.text), 1) - 1));
}

bool TextInput::HasFocus() const { return System<Input>().Focus() == this; }

void TextInput::Disabled() {
  if (HasFocus()) System<Input>().SetFocus(nullptr);
}

void TextInput::PointerUp(Vector2 point, bool isTap) {
  if (isTap && IsInteractable()) System<Input>().SetFocus(this);
}

void TextInput::Draw(Canvas& canvas, const Rect& bounds) {
  const bool hasFocus = HasFocus();
  BoxStyle frame = WithFlash(Frame);
  if (hasFocus) frame.borderColor = FocusColor;
  canvas.DrawBox(bounds, frame);

  const Rect inside = TextBounds(bounds);
  if (hasFocus) DrawCaret(canvas, inside);
  canvas.DrawText(inside, Style.text.empty() ? PlaceholderStyle : Style);
}

// Blinks after the text. When the text is selected, marks all of it instead.
void TextInput::DrawCaret(Canvas& canvas, const Rect& inside) const {
  if (!isSelected && std::fmod(System<Clock>().RealTime(), 1.0) > 0.5) return;
  const float end = System<ITextMeasurer>().Measure(Style, {inside.width, inside.height}).Size.x + 4;
  const Color color = isSelected ? Color{FocusColor.r, FocusColor.g, FocusColor.b, 0.3f} : Style.color;
  const float left = isSelected ? -4 : end;
  // The caret is 4 wide. A selection starts 4 before the text and ends at the same right edge as
  // the caret, 8 past the measured width.
  canvas.DrawBox({inside.x + left, inside.Center().y - Style.size * 0.6f, end + 4 - left, Style.size * 1.2f},
                 {.top = color, .bottom = color, .radius = 2, .borderColor = {}});
}

}  // namespace Engine
