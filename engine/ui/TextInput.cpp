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
  if (CharacterLimit > 0) text = FirstCharacters(text, static_cast<size_t>(CharacterLimit));
  if (Style.text == text) return;
  Style.text = text;
  Changed(Style.text);
}

void TextInput::Insert(std::string_view typed) {
  std::string text = Style.text;
  std::ranges::copy_if(typed, std::back_inserter(text), [](char c) { return static_cast<unsigned char>(c) >= ' '; });
  SetText(text);
}

void TextInput::RemoveLast() {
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
  canvas.DrawText(inside, Style.text.empty() ? PlaceholderStyle : Style);
  if (!hasFocus || std::fmod(System<Clock>().RealTime(), 1.0) > 0.5) return;
  const float end = System<ITextMeasurer>().Measure(Style, {inside.width, inside.height}).Size.x;
  const BoxStyle caret{.top = Style.color, .bottom = Style.color, .radius = 2, .borderColor = {}};
  canvas.DrawBox({inside.x + end + 4, bounds.Center().y - Style.size * 0.6f, 4, Style.size * 1.2f}, caret);
}

}  // namespace Engine
