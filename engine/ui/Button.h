#pragma once

#include "engine/ui/Input.h"

namespace Engine {

// The tint of a button in each state.
struct ColorStates {
  Color Normal;
  Color Highlighted;  // a mouse is over it
  Color Pressed{0.86f, 0.86f, 0.86f, 1};
  Color Disabled;  // applied after the button is greyed
};

// A button. Its face has a depth, and sinks together with the button's children while it is pressed. A button without
// a face is invisible and makes its children tappable. The face is pale while the button isn't interactable, so give a
// light text on it a DisabledColor.
class Button : public Widget, public ITapTarget {
 public:
  Button() { CatchesTaps = true; }

  Event<> Clicked;  // only while interactable; Clear() removes all listeners
  Event<> Pressed;  // also while it isn't interactable
  Event<> Released;

  BoxStyle Face{.top = {0, 0, 0, 0}, .bottom = {0, 0, 0, 0}, .borderColor = {}};
  float Depth = 0;
  ColorStates Colors;
  bool IsCostly = false;  // it costs something or can't be undone, so it ignores accidental taps: see Input

  bool IsPressed() const { return isPressed; }
  // Raises Clicked as a tap would.
  void Click();

  double ShownSince() const { return shownSince; }  // in real time

  void Enabled() override;
  void Disabled() override { isPressed = false; }
  void PointerDown(Vector2 point) override;
  void PointerUp(Vector2 point, bool isTap) override;
  void Draw(Canvas& canvas, const Rect& bounds) override;

 protected:
  void Arrange(const Rect& bounds) override;
  Color StateColor() const;
  float PressDepth() const;  // how far the face is pressed down

 private:
  bool isPressed = false;
  double shownSince = 0;
};

}  // namespace Engine
