/*
 * Follows a press from PointerDown to PointerUp, and draws the button in the colours and at the
 * depth that fit its state. Click has a check of its own, so a tap on an inactive or disabled
 * button ends the press but reports no click. Draw and Arrange use the same PressDepth, so the
 * content moves with the face.
 */
#include "engine/ui/Button.h"

#include "engine/core/Clock.h"
#include "engine/core/Runtime.h"

namespace Engine {

namespace {

Color Multiplied(Color a, Color b) { return {a.r * b.r, a.g * b.g, a.b * b.b, a.a * b.a}; }

// The colour of a button that isn't interactable: grey, and pale, because many eyes can't tell a darker grey from teal.
Color Greyed(Color color) {
  // Black gives 0.5 and white 0.9, so even a dark button turns into a light grey.
  const float light = 0.5f + 0.4f * (color.r * 0.35f + color.g * 0.5f + color.b * 0.15f);
  auto mix = [&](float own, float tint) { return own * 0.12f + light * tint * 0.88f; };
  return {mix(color.r, 1.04f), mix(color.g, 1), mix(color.b, 0.95f), color.a};
}

}  // namespace

void Button::Click() {
  if (IsActive() && IsInteractable()) Clicked();
}

void Button::Enabled() { shownSince = System<Clock>().RealTime(); }

void Button::PointerDown(Vector2 point) {
  isPressed = true;
  Pressed();
}

void Button::PointerUp(Vector2 point, bool isTap) {
  // A release without a press before it does nothing. The flag is cleared before the handlers run,
  // so they see the button released.
  if (!std::exchange(isPressed, false)) return;
  Released();
  if (isTap) Click();
}

Color Button::StateColor() const {
  if (!LooksInteractable()) return Colors.Disabled;
  if (isPressed) return Colors.Pressed;
  return System<Input>().IsOver(*this) ? Colors.Highlighted : Colors.Normal;
}

float Button::PressDepth() const { return isPressed && IsInteractable() ? Depth * 0.7f : 0; }

void Button::Draw(Canvas& canvas, const Rect& bounds) {
  if (Face.top.a <= 0 && Face.bottom.a <= 0) return;
  const bool isGrey = !LooksInteractable();
  auto shown = [&, state = StateColor()](Color color) {
    return Multiplied(WithFlash(isGrey ? Greyed(color) : color), state);
  };
  BoxStyle style = Face;
  style.top = shown(Face.top);
  style.bottom = shown(Face.bottom);
  style.borderColor = shown(Face.borderColor);
  style.depth = Depth - PressDepth();
  // With a Depth of 10, the face starts at bounds.y + 10 at rest and at bounds.y + 3 when pressed;
  // its height stays the same.
  canvas.DrawBox({bounds.x, bounds.y + style.depth, bounds.width, bounds.height - Depth}, style);
}

void Button::Arrange(const Rect& bounds) {
  Widget::Arrange({bounds.x, bounds.y + Depth - PressDepth(), bounds.width, bounds.height - Depth});
}

}  // namespace Engine
