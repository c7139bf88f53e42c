#include "engine/ui/Button.h"

#include "engine/core/Runtime.h"

namespace Engine {

namespace {

Color Multiplied(Color a, Color b) { return {a.r * b.r, a.g * b.g, a.b * b.b, a.a * b.a}; }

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
  const Color state = StateColor();
  BoxLook face = Lit(Face);
  face.top = Multiplied(face.top, state);
  face.bottom = Multiplied(face.bottom, state);
  if (Depth > 0) {
    BoxLook edge = Face;
    edge.top = edge.bottom = Multiplied(Edge, state);
    edge.border = 0;
    canvas.DrawBox({place.x, place.y, place.width, place.height - Sunk()}, edge);
    face.shadow = 0;
  }
  canvas.DrawBox({place.x, place.y + Depth - Sunk(), place.width, place.height - Depth}, face);
}

void Button::Arrange(const Rect& place) {
  Widget::Arrange({place.x, place.y + Depth - Sunk(), place.width, place.height - Depth});
}

}  // namespace Engine
