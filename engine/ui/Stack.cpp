/*
 * Places children one after another in a line or in grid cells, and works out how much room they
 * need. Arrange first sets aside the children that take no slot, then hands the padded inside to
 * ArrangeLine or ArrangeGrid. Measuring and arranging share Line and Columns, so that the size a
 * stack asks for matches the slots it hands out. Slots are counted from the top, while y grows
 * upwards.
 */
#include "engine/ui/Stack.h"

#include <algorithm>
#include <cmath>

namespace Engine {

namespace {

bool IsInLine(const Object& child) {
  return child.IsSelfActive() && child.GetWidget() && !child.GetWidget()->IgnoresLayout;
}

bool Stretches(const Widget& child, bool isRow) {
  return isRow ? child.AnchorMax.x > child.AnchorMin.x : child.AnchorMax.y > child.AnchorMin.y;
}

// The length that the children need along the stack, not counting those that stretch.
struct Line {
  // A stretching child adds no length of its own, but it counts for the gaps. Three children in
  // line need two gaps, whether they stretch or not.
  Line(const Object& stack, bool isRow, float spacing, Vector2 offered) {
    int count = 0;
    for (auto& child : stack.Children()) {
      if (!IsInLine(*child)) continue;
      ++count;
      if (Stretches(*child->GetWidget(), isRow)) {
        ++Stretching;
        continue;
      }
      const Vector2 size = child->GetWidget()->SizeIn(offered);
      Length += isRow ? size.x : size.y;
    }
    Length += spacing * static_cast<float>(std::max(0, count - 1));
  }

  float Length = 0;
  int Stretching = 0;
};

}  // namespace

int Stack::Columns(float width) const {
  // n columns have n - 1 gaps, so one more gap is added to the width before dividing: 620 wide
  // with cells of 200 and gaps of 10 gives 630.5 / 210, so 3. The half unit absorbs rounding
  // errors, and a stack narrower than a cell still gets one column.
  return std::max(1, static_cast<int>(std::floor((width + Spacing + 0.5f) / (CellSize.x + Spacing))));
}

Vector2 Stack::ContentSize(Vector2 size) const {
  const Vector2 inside{size.x - 2 * Padding, size.y - 2 * Padding};
  if (Direction == Kind::Grid) {
    const auto count = std::ranges::count_if(GetObject().Children(), [](auto& child) { return IsInLine(*child); });
    const int columns = Columns(inside.x);
    // Rounds up, so that a partly filled row counts: 7 children in 3 columns make 3 rows.
    const auto rows = static_cast<float>((count + columns - 1) / columns);
    return {size.x, rows * CellSize.y + std::max(0.0f, rows - 1) * Spacing + 2 * Padding};
  }
  const float length = Line(GetObject(), IsRow(), Spacing, inside).Length + 2 * Padding;
  return IsRow() ? Vector2{length, size.y} : Vector2{size.x, length};
}

Vector2 Stack::SizeIn(Vector2 offered) const {
  const Vector2 size = Widget::SizeIn(offered);
  return FitsContent ? ContentSize(size) : size;
}

void Stack::Draw(Canvas& canvas, const Rect& bounds) {
  if (Surface.top.a > 0 || Surface.bottom.a > 0) canvas.DrawBox(bounds, WithFlash(Surface));
}

void Stack::Arrange(const Rect& bounds) {
  // These are placed in the whole bounds, so padding doesn't affect them.
  for (auto& child : GetObject().Children())
    if (!IsInLine(*child)) ArrangeByAnchors(*child, bounds);
  const Rect inside{bounds.x + Padding, bounds.y + Padding, bounds.width - 2 * Padding, bounds.height - 2 * Padding};
  Direction == Kind::Grid ? ArrangeGrid(inside) : ArrangeLine(inside);
}

void Stack::ArrangeLine(const Rect& inside) {
  const bool isRow = IsRow();
  const Vector2 offered{inside.width, inside.height};
  const Line line(GetObject(), isRow, Spacing, offered);
  const float room = (isRow ? inside.width : inside.height) - line.Length;
  // Gaps are already part of line.Length: with 1000 inside and a length of 400, two stretching
  // children get 300 each. When the others overflow, the share is 0 rather than negative.
  const float share = line.Stretching ? std::max(0.0f, room) / static_cast<float>(line.Stretching) : 0;
  // Stretching children use up the room, which leaves nothing to align.
  float cursor = line.Stretching ? 0 : AlignOffset(AlignLine, room);

  for (auto& child : GetObject().Children()) {
    if (!IsInLine(*child)) continue;
    const Widget& widget = *child->GetWidget();
    Vector2 size = widget.SizeIn(offered);
    if (Stretches(widget, isRow)) (isRow ? size.x : size.y) = share;
    const float x = isRow ? cursor : AlignOffset(AlignChildren, inside.width - size.x);
    const float fromTop = isRow ? AlignOffset(AlignChildren, inside.height - size.y) : cursor;
    // Position shifts only this child. The cursor moves on by the size alone, so the siblings stay
    // in place.
    SetBounds(*child,
              {inside.x + x + child->Position.x, inside.Top() - fromTop - size.y + child->Position.y, size.x, size.y});
    cursor += (isRow ? size.x : size.y) + Spacing;
  }
}

void Stack::ArrangeGrid(const Rect& inside) {
  const int columns = Columns(inside.width);
  // The columns are aligned as one block, without a gap after the last, so a partly filled row
  // starts at the same left edge as the full ones.
  const float used = static_cast<float>(columns) * (CellSize.x + Spacing) - Spacing;
  const float left = inside.x + AlignOffset(AlignChildren, inside.width - used);
  int index = 0;
  for (auto& child : GetObject().Children()) {
    if (!IsInLine(*child)) continue;
    const auto column = static_cast<float>(index % columns), row = static_cast<float>(index / columns);
    SetBounds(*child,
              {left + column * (CellSize.x + Spacing) + child->Position.x,
               inside.Top() - row * (CellSize.y + Spacing) - CellSize.y + child->Position.y, CellSize.x, CellSize.y});
    ++index;
  }
}

}  // namespace Engine
