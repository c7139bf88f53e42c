#pragma once

#include "engine/ui/Input.h"

namespace Engine {

// A value from 0 to 1. With a knob the player drags it; without one it is a progress bar.
class Slider : public Widget, public ITapTarget, public IDragTarget {
 public:
  Event<float> Changed;  // only when it changes

  BoxStyle Track;
  BoxStyle Fill;
  BoxStyle Knob;
  float KnobSize = 0;

  float Value() const { return value; }
  void SetValue(float newValue);

  void PointerDown(Vector2 point) override { MoveKnobTo(point); }
  bool WantsDrag(Vector2 direction) const override { return KnobSize > 0; }
  void Dragged(Vector2 point, Vector2 by) override { MoveKnobTo(point); }
  void Draw(Canvas& canvas, const Rect& bounds) override;

 private:
  void MoveKnobTo(Vector2 point);

  float value = 0;
};

}  // namespace Engine
