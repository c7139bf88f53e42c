#pragma once

#include "engine/ui/Input.h"

namespace Engine {

// What a button's colours are multiplied with.
struct ColorStates {
  Color Normal;
  Color Highlighted;  // a mouse is over it
  Color Pressed{0.86f, 0.86f, 0.86f, 1};
  Color Disabled;  // and grey
};

// A button. Its face is thick and goes down when it is pressed, with all that lies on it; one without a face is
// invisible and makes what lies on it a button.
class Button : public Widget, public ITapTarget {
 public:
  Button() { CatchesTaps = true; }

  Event<> Clicked;  // only while interactable; Clear() removes all listeners
  Event<> Pressed;  // also while it isn't interactable
  Event<> Released;

  BoxStyle Face{.top = {0, 0, 0, 0}, .bottom = {0, 0, 0, 0}, .borderColor = {}};
  float Depth = 0;
  ColorStates Colors;

  bool IsPressed() const { return isPressed; }
  // As if it had been tapped.
  void Click();

  void Disabled() override { isPressed = false; }
  void PointerDown(Vector2 point) override;
  void PointerUp(Vector2 point, bool isTap) override;
  void Draw(Canvas& canvas, const Rect& bounds) override;

 protected:
  void Arrange(const Rect& bounds) override;
  Color StateColor() const;
  float Sunk() const;  // how far it is pressed down

 private:
  bool isPressed = false;
};

}  // namespace Engine
