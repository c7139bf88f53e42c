#pragma once

#include "engine/ui/Widget.h"

namespace Engine {

// Lines its active children up, in their order: from the top, from the left, or in a grid. A child keeps its size; one
// that stretches between its anchors fills the stack across, and shares what is left along it. The Position of a child
// is an offset from its place in the line, so that it can be shaken or moved in.
class Stack : public Widget {
 public:
  enum class Kind { Vertical, Horizontal, Grid };

  Kind Direction = Kind::Vertical;
  float Spacing = 0;
  float Padding = 0;
  Align Alignment = Align::Center;  // of the children across the stack, and of the whole line when it is shorter
  Vector2 CellSize{200, 200};       // of a grid, which has as many columns as fit
  bool FitsContent = false;         // as long as its children need

  // How much room the children need, with spacing and padding, when the stack is this large.
  Vector2 ContentSize(Vector2 size) const;

 protected:
  Vector2 SizeIn(Vector2 offered) const override;
  void Arrange(const Rect& place) override;

 private:
  void ArrangeLine(const Rect& inside);
  void ArrangeGrid(const Rect& inside);
  int Columns(float width) const;
};

}  // namespace Engine
