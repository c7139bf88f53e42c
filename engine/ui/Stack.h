#pragma once

#include "engine/ui/Widget.h"

namespace Engine {

// Lays out its active children in order: in a column, a row or a grid. A child keeps its size, except that one with
// stretched anchors fills the stack's breadth, or shares the length that the others leave. A child's Position is an
// offset from its slot, so it can be shaken or slid in. A stack with a Surface is a panel.
class Stack : public Widget {
 public:
  enum class Kind { Vertical, Horizontal, Grid };

  Kind Direction = Kind::Vertical;
  float Spacing = 0;
  float Padding = 0;
  Align AlignLine = Align::Center;      // along the stack, when the children don't fill it
  Align AlignChildren = Align::Center;  // across the stack
  Vector2 CellSize{200, 200};           // of a grid, which has as many columns as fit
  bool FitsContent = false;             // the stack takes the length that its children need

  BoxStyle Surface{.top = {0, 0, 0, 0}, .bottom = {0, 0, 0, 0}, .borderColor = {}};  // none

  // How much room the children need, with spacing and padding, when the stack is this large.
  Vector2 ContentSize(Vector2 size) const;

  Vector2 SizeIn(Vector2 offered) const override;
  void Draw(Canvas& canvas, const Rect& bounds) override;

 protected:
  void Arrange(const Rect& bounds) override;

 private:
  bool IsRow() const { return Direction == Kind::Horizontal; }
  int Columns(float width) const;
  void ArrangeLine(const Rect& inside);
  void ArrangeGrid(const Rect& inside);
};

}  // namespace Engine
