#pragma once

#include "engine/ui/Button.h"

namespace Engine {

class Toggle;

// Toggles of which one at most is on, such as tabs. It stands anywhere; toggles name it.
class ToggleGroup : public Component {
 public:
  bool AllowsNone = false;  // whether a tap switches the one that is on off again

  Ref<Toggle> Current() const { return current; }

 private:
  friend class Toggle;
  Ref<Toggle> current;
};

// A switch: on or off. What it shows for "on" is up to its look: a knob that slides, another colour, or a widget that
// is visible only then.
class Toggle : public Widget, public ITapTarget {
 public:
  Toggle() { CatchesTaps = true; }

  Event<bool> Changed;  // only when it changes, by a tap or from code

  BoxStyle Off;
  BoxStyle On;
  BoxStyle Knob;
  bool HasKnob = true;
  Ref<Widget> Mark;  // active while it is on

  bool IsOn() const { return isOn; }
  void SetOn(bool on);
  void SetGroup(ToggleGroup& itsGroup);

  void PointerUp(Vector2 point, bool isTap) override;
  void Draw(Canvas& canvas, const Rect& bounds) override;

 private:
  Ref<ToggleGroup> group;
  bool isOn = false;
};

}  // namespace Engine
