#include "engine/ui/Slider.h"

#include <algorithm>

namespace Engine {

namespace {

constexpr float inset = 6;  // of the fill in its track

}  // namespace

void Slider::SetValue(float newValue) {
  newValue = std::clamp(newValue, 0.0f, 1.0f);
  if (std::exchange(value, newValue) != newValue) Changed(value);
}

void Slider::Follow(Vector2 point) {
  if (KnobSize <= 0 || !IsInteractable()) return;
  const Rect place = Place();
  const float way = place.width - KnobSize;
  if (way > 0) SetValue((FromScreen(point).x - place.x - KnobSize / 2) / way);
}

void Slider::Draw(Canvas& canvas, const Rect& place) {
  canvas.DrawBox(place, Lit(Track));
  const float knobX = place.x + value * (place.width - KnobSize);
  if (value > 0) {
    const float length = knobX + KnobSize / 2 - place.x - 2 * inset;
    const float height = place.height - 2 * inset;
    // A fill that is shorter than it is high would lose its round ends.
    canvas.DrawBox({place.x + inset, place.y + inset, std::max(length, height), height}, Lit(Fill));
  }
  if (KnobSize > 0) canvas.DrawBox({knobX, place.Center().y - KnobSize / 2, KnobSize, KnobSize}, Lit(Knob));
}

}  // namespace Engine
