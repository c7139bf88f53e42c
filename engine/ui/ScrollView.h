#pragma once

#include <cmath>

#include "engine/ui/Input.h"
#include "engine/ui/Stack.h"

namespace Engine {

// A stack that is clipped to its bounds, and scrolls by dragging or by the mouse wheel.
class ScrollView : public Stack, public IDragTarget {
 public:
  ScrollView() {
    CatchesTaps = true;
    ClipsChildren = true;
    AlignLine = Align::Start;
  }

  bool CanDrag = true;
  Event<> Scrolled;

  // How far the content has moved from its start: down for a vertical list, right for a horizontal one.
  float Offset() const { return offset; }
  float MaxOffset() const;
  void SetOffset(float newOffset);  // clamped to the content
  void ScrollToStart() { SetOffset(0); }
  // Scrolls just far enough to show the whole child.
  virtual void Show(const Widget& child);
  void StopRolling() { speed = 0; }
  bool IsRolling() const { return !isHeld && std::abs(speed) > 200; }  // after a drag, too fast to aim at the content

  bool WantsDrag(Vector2 direction) const override;
  void DragBegan(Vector2 point) override;
  void Dragged(Vector2 point, Vector2 by) override;
  void DragEnded(Vector2 point) override;
  void Update() override;
  void LateUpdate() override;

 protected:
  bool IsHorizontal() const { return Direction == Kind::Horizontal; }
  float Length(Vector2 size) const { return IsHorizontal() ? size.x : size.y; }
  virtual float ContentLength() const;
  void Arrange(const Rect& bounds) override;
  bool CullsChildren() const override { return true; }

 private:
  float offset = 0;
  float speed = 0;    // units a second, during a drag and in the fling after it
  float dragged = 0;  // in this frame
  bool isHeld = false;
};

}  // namespace Engine
