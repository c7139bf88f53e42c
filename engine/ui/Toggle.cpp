/*
 * Switches a state on and off and, through the group's current toggle, switches off the one that
 * was on before.
 */
#include "engine/ui/Toggle.h"

namespace Engine {

void Toggle::SetGroup(ToggleGroup& newGroup) {
  group = newGroup;
  if (!isOn) return;
  // Otherwise SetOn would return early and the new group wouldn't learn of this toggle. Changed is
  // raised again.
  isOn = false;
  SetOn(true);
}

void Toggle::SetOn(bool on) {
  if (isOn == on) return;
  isOn = on;
  if (group) {
    const Ref<Toggle> before = group->current;
    if (on) group->current = this;
    // By now current is this toggle, so the nested call for the old one doesn't clear it.
    if (on && before) before->SetOn(false);
    if (!on && before == this) group->current = nullptr;
  }
  if (Mark) Mark->GetObject().SetActive(isOn);
  Changed(isOn);
}

void Toggle::PointerUp(Vector2 point, bool isTap) {
  if (!isTap || !IsInteractable()) return;
  if (isOn && group) return;  // one tab stays selected
  SetOn(!isOn);
}

void Toggle::Draw(Canvas& canvas, const Rect& bounds) {
  canvas.DrawBox(bounds, WithFlash(isOn ? On : Off));
  if (!HasKnob) return;
  const float size = bounds.height - 16;
  const float x = isOn ? bounds.Right() - size - 8 : bounds.x + 8;
  canvas.DrawBox({x, bounds.y + 8, size, size}, WithFlash(Knob));
}

}  // namespace Engine
