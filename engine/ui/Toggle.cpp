#include "engine/ui/Toggle.h"

namespace Engine {

void Toggle::SetGroup(ToggleGroup& itsGroup) {
  group = itsGroup;
  if (!isOn) return;
  isOn = false;
  SetOn(true);
}

void Toggle::SetOn(bool on) {
  if (isOn == on) return;
  isOn = on;
  if (group) {
    const Ref<Toggle> before = group->current;
    if (on) group->current = this;
    if (on && before) before->SetOn(false);
    if (!on && before == this) group->current = nullptr;
  }
  if (Mark) Mark->GetObject().SetActive(isOn);
  Changed(isOn);
}

void Toggle::PointerUp(Vector2 point, bool isTap) {
  if (!isTap || !IsInteractable()) return;
  if (isOn && group && !group->AllowsNone) return;
  SetOn(!isOn);
}

void Toggle::Draw(Canvas& canvas, const Rect& place) {
  canvas.DrawBox(place, Lit(isOn ? On : Off));
  if (!HasKnob) return;
  const float size = place.height - 16;
  const float x = isOn ? place.Right() - size - 8 : place.x + 8;
  canvas.DrawBox({x, place.y + 8, size, size}, Lit(Knob));
}

}  // namespace Engine
