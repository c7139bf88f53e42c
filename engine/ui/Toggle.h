#pragma once

#include "engine/ui/Button.h"

namespace Engine {

class Toggle;

// Toggles of which one at most is on, such as tabs. Add it to any object, and pass it to Toggle::SetGroup.
class ToggleGroup : public Component {
 public:
  Ref<Toggle> Current() const { return current; }

 private:
  friend class Toggle;
  Ref<Toggle> current;
};

// An on/off switch. It shows its state by its style, by a sliding knob, or by a Mark.
class Toggle : public Widget, public ITapTarget {
 public:
  Toggle() { CatchesTaps = true; }

  Event<bool> Changed;  // only when it changes, by a tap or from code

  BoxStyle Off;
  BoxStyle On;
  BoxStyle Knob;
  bool HasKnob = true;
  Ref<Widget> Mark;  // active only while the toggle is on

  bool IsOn() const { return isOn; }
  void SetOn(bool on);
  void SetGroup(ToggleGroup& newGroup);

  void PointerUp(Vector2 point, bool isTap) override;
  void Draw(Canvas& canvas, const Rect& bounds) override;

 private:
  Ref<ToggleGroup> group;
  bool isOn = false;
};

}  // namespace Engine
