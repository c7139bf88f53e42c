#include "engine/ui/Slider.h"

#include <algorithm>

namespace Engine {

namespace {

constexpr float Inset = 6;  // of the fill in its track

}  // namespace

void Slider::SetValue(float newValue) {
  newValue = std::clamp(newValue, 0.0f, 1.0f);
  if (std::exchange(value, newValue) != newValue) Changed(value);
}

void Slider::MoveKnobTo(Vector2 point) {
  if (KnobSize <= 0 || !IsInteractable()) return;
  const Rect bounds = Bounds();
  const float travel = bounds.width - KnobSize;
  if (travel > 0) SetValue((FromScreen(point).x - bounds.x - KnobSize / 2) / travel);
}

void Slider::Draw(Canvas& canvas, const Rect& bounds) {
  canvas.DrawBox(bounds, WithFlash(Track));
  const float knobX = bounds.x + value * (bounds.width - KnobSize);
  if (value > 0) {
    const float length = knobX + KnobSize / 2 - bounds.x - 2 * Inset;
    const float height = bounds.height - 2 * Inset;
    // A fill that is shorter than it is high would lose its round ends.
    canvas.DrawBox({bounds.x + Inset, bounds.y + Inset, std::max(length, height), height}, WithFlash(Fill));
  }
  if (KnobSize > 0) canvas.DrawBox({knobX, bounds.Center().y - KnobSize / 2, KnobSize, KnobSize}, WithFlash(Knob));
}

}  // namespace Engine
