#pragma once

#include <array>
#include <limits>
#include <string_view>

#include "engine/core/Event.h"
#include "engine/ui/Widget.h"

namespace Engine {

class TextInput;

enum class Key { Back, Space, Enter, Backspace, Left, Right, Up, Down, Other, Count };

// A component that handles taps. Input calls the first one it finds on the touched widget or its ancestors.
class ITapTarget {
 public:
  virtual ~ITapTarget() = default;
  virtual void PointerDown(Vector2 point) {}
  // The pointer was released, or has begun a drag. `isTap` is true if it was released over this target.
  virtual void PointerUp(Vector2 point, bool isTap) {}
};

// A component that handles drags, found in the same way.
class IDragTarget {
 public:
  virtual ~IDragTarget() = default;
  virtual bool WantsDrag(Vector2 direction) const { return true; }  // false: offers the drag to an ancestor
  virtual void DragBegan(Vector2 point) {}
  virtual void Dragged(Vector2 point, Vector2 by) = 0;
  virtual void DragEnded(Vector2 point) {}
};

// The player's finger (or mouse) and keys. The Screen, or a test's Stage, reports input before each frame. Game code
// usually listens to the events of its widgets, and uses this class for input that belongs to no widget.
class Input {
 public:
  static constexpr bool IsSystem = true;

  // The first finger or the mouse button, in logical units.
  bool IsPointerDown() const { return isDown; }
  Vector2 PointerPosition() const { return position; }

  // Whether the key went down in this frame. Key::Back is the device's back key, and Escape.
  bool WentDown(Key key) const;
  // Whether any finger, key or mouse button is down. A press that is shorter than a frame counts for one frame, so
  // `co_await Until([] { return System<Input>().IsAnythingHeld(); })` misses none.
  bool IsAnythingHeld() const;

  // Raised with the point of every touch, wherever it lands, after the widget below it has received it.
  Event<Vector2> Touched;

  // Whether a touch here would be ignored, because it was probably not meant for the costly button that it hits:
  // - Less than a second ago and close to it, the player has touched something that isn't there any more.
  // - The button has only just appeared.
  // - The touch is to stop a rolling list.
  bool IsAccidental(Vector2 point) const;

  // Whether the mouse hovers over the target.
  bool IsOver(const Component& target) const { return hovered == &target; }

  // The widget that receives typed text; a screen keyboard is shown while there is one.
  Ref<TextInput> Focus() const;
  void SetFocus(Ref<TextInput> input);

  // Called by the Screen and the Stage.
  void PointerDown(Vector2 point);
  void PointerMove(Vector2 point);
  void PointerUp(Vector2 point);
  void Wheel(Vector2 point, float steps);  // positive steps scroll up
  void KeyDown(Key key);
  void KeyUp(Key key);
  void EnterText(std::string_view text);

 private:
  bool MayRepeatTouch() const;
  void ReleaseTap(Vector2 point, bool isTap);
  void BeginDrag();

  bool isDown = false;
  std::int64_t lastPressFrame = -1;  // of the pointer or of any key
  Vector2 position;
  Vector2 start;
  Ref<Widget> touched;  // the topmost widget where the pointer went down
  Ref<Component> tapTarget;
  Ref<Component> dragTarget;
  Ref<Component> hovered;
  struct Touch {
    double time = -std::numeric_limits<double>::infinity();
    Vector2 point;
    Ref<Widget> on;
  } lastTouch;                // neither an accidental one, nor a drag, nor a miss while the player MayRepeatTouch()
  bool isAccidental = false;  // the current touch
  Ref<TextInput> focus;

  struct KeyState {
    bool isHeld = false;
    std::int64_t downInFrame = -1;
  };
  std::array<KeyState, static_cast<size_t>(Key::Count)> keys;
};

}  // namespace Engine
