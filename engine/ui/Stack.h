#pragma once

#include "engine/ui/Widget.h"

namespace Engine {

// Lines its active children up, in their order: from the top, from the left, or in a grid. A child keeps its size; one
// that stretches between its anchors fills the stack across, and shares what is left along it. The Position of a child
// is an offset from its place in the line, so that it can be shaken or moved in. With a surface it is a panel.
class Stack : public Widget {
 public:
  enum class Kind { Vertical, Horizontal, Grid };

  Kind Direction = Kind::Vertical;
  float Spacing = 0;
  float Padding = 0;
  Align AlignLine = Align::Center;      // when the children are shorter than the stack: where they stand along it
  Align AlignChildren = Align::Center;  // across it
  Vector2 CellSize{200, 200};           // of a grid, which has as many columns as fit
  bool FitsContent = false;             // as long as its children need

  BoxStyle Surface{.top = {0, 0, 0, 0}, .bottom = {0, 0, 0, 0}, .borderColor = {}};  // none

  // How much room the children need, with spacing and padding, when the stack is this large.
  Vector2 ContentSize(Vector2 size) const;

  Vector2 SizeIn(Vector2 offered) const override;
  void Draw(Canvas& canvas, const Rect& bounds) override;

 protected:
  void Arrange(const Rect& bounds) override;

 private:
  bool IsAcross() const { return Direction == Kind::Horizontal; }
  int Columns(float width) const;
  void ArrangeLine(const Rect& inside);
  void ArrangeGrid(const Rect& inside);
};

}  // namespace Engine
