#include "engine/ui/Button.h"

#include "engine/core/Runtime.h"

namespace Engine {

namespace {

Color Multiplied(Color a, Color b) { return {a.r * b.r, a.g * b.g, a.b * b.b, a.a * b.a}; }

// What can't be tapped has lost its colour.
Color Greyed(Color color) {
  const float light = color.r * 0.35f + color.g * 0.5f + color.b * 0.15f;
  auto mix = [&](float own, float tint) { return own * 0.12f + light * tint * 0.88f; };
  return {mix(color.r, 1.04f), mix(color.g, 1), mix(color.b, 0.95f), color.a};
}

// The light that falls on the upper edge.
void DrawShine(Canvas& canvas, const Rect& face, float radius) {
  constexpr Color light{1, 1, 1, 0.32f};
  const float height = face.height * 0.06f;
  canvas.DrawBox({face.x + radius * 0.7f, face.Top() - 2.2f * height, face.width - radius * 1.4f, height},
                 {.top = light, .bottom = light, .radius = height / 2, .borderColor = {}});
}

}  // namespace

void Button::Click() {
  if (IsActive() && IsInteractable()) Clicked();
}

void Button::PointerDown(Vector2 point) {
  isPressed = true;
  Pressed();
}

void Button::PointerUp(Vector2 point, bool isTap) {
  if (!std::exchange(isPressed, false)) return;
  Released();
  if (isTap) Click();
}

Color Button::StateColor() const {
  if (!IsInteractable()) return Colors.Disabled;
  if (isPressed) return Colors.Pressed;
  return System<Input>().IsOver(*this) ? Colors.Highlighted : Colors.Normal;
}

float Button::Sunk() const { return isPressed && IsInteractable() ? Depth * 0.7f : 0; }

void Button::Draw(Canvas& canvas, const Rect& place) {
  if (Face.top.a <= 0 && Face.bottom.a <= 0) return;
  const bool isGrey = !IsInteractable();
  auto shown = [&, state = StateColor()](Color color) {
    return Multiplied(Lit(isGrey ? Greyed(color) : color), state);
  };
  const Rect face{place.x, place.y + Depth - Sunk(), place.width, place.height - Depth};
  BoxLook look = Face;
  if (Depth > 0) {
    look.top = look.bottom = shown(Edge);
    look.border = 0;
    canvas.DrawBox({place.x, place.y, place.width, face.height}, look);
    look = Face;
    look.shadow = 0;
  }
  look.top = shown(Face.top);
  look.bottom = shown(Face.bottom);
  canvas.DrawBox(face, look);
  if (Depth > 0) DrawShine(canvas, face, Face.radius);
}

void Button::Arrange(const Rect& place) {
  Widget::Arrange({place.x, place.y + Depth - Sunk(), place.width, place.height - Depth});
}

}  // namespace Engine
