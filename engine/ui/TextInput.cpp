#include "engine/ui/TextInput.h"

#include <algorithm>
#include <cmath>

#include "engine/core/Clock.h"
#include "engine/core/Runtime.h"
#include "engine/data/Text.h"

namespace Engine {

namespace {

constexpr float margin = 32;

}  // namespace

void TextInput::SetText(std::string_view text) {
  if (CharacterLimit > 0) text = FirstCharacters(text, static_cast<size_t>(CharacterLimit));
  if (Look.text == text) return;
  Look.text = text;
  Changed(Look.text);
}

void TextInput::Insert(std::string_view typed) {
  std::string text = Look.text;
  std::ranges::copy_if(typed, std::back_inserter(text), [](char c) { return static_cast<unsigned char>(c) >= ' '; });
  SetText(text);
}

void TextInput::RemoveLast() {
  SetText(FirstCharacters(Look.text, std::max<size_t>(CharacterCount(Look.text), 1) - 1));
}

bool TextInput::HasFocus() const { return System<Input>().Focus() == this; }

void TextInput::Disabled() {
  if (HasFocus()) System<Input>().SetFocus(nullptr);
}

void TextInput::PointerUp(Vector2 point, bool isTap) {
  if (isTap && IsInteractable()) System<Input>().SetFocus(this);
}

void TextInput::Draw(Canvas& canvas, const Rect& place) {
  const bool hasFocus = HasFocus();
  BoxLook frame = Lit(Frame);
  if (hasFocus) frame.borderColor = FocusColor;
  canvas.DrawBox(place, frame);

  const Rect inside{place.x + margin, place.y, place.width - 2 * margin, place.height};
  canvas.DrawText(inside, Look.text.empty() ? PlaceholderLook : Look);
  if (!hasFocus || std::fmod(System<Clock>().RealTime(), 1.0) > 0.5) return;
  const float end = Look.text.empty() ? 0 : std::min(canvas.MeasureText(Look, inside.width).x, inside.width);
  const BoxLook caret{.top = Look.color, .bottom = Look.color, .radius = 2, .borderColor = {}};
  canvas.DrawBox({inside.x + end + 4, place.Center().y - Look.size * 0.6f, 4, Look.size * 1.2f}, caret);
}

}  // namespace Engine
