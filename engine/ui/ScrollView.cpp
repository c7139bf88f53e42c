/*
 * Keeps one scroll offset along the list's direction and shifts the content by it. Dragging,
 * rolling on after a drag and Show all go through SetOffset, which clamps. Dragged gathers the
 * movement of a frame, Update makes a speed of it while held and lets it run out after release,
 * and Arrange turns the offset into a position.
 */
#include "engine/ui/ScrollView.h"

#include <algorithm>
#include <cmath>

#include "engine/core/Clock.h"
#include "engine/core/Runtime.h"

namespace Engine {

float ScrollView::ContentLength() const {
  const Rect& bounds = LastBounds();
  return Length(ContentSize({bounds.width, bounds.height}));
}

float ScrollView::MaxOffset() const {
  const Rect bounds = Bounds();
  return std::max(0.0f, ContentLength() - Length({bounds.width, bounds.height}));
}

void ScrollView::SetOffset(float newOffset) {
  newOffset = std::clamp(newOffset, 0.0f, MaxOffset());
  // The new offset is in place before listeners run, and they hear only of real changes.
  if (std::exchange(offset, newOffset) != newOffset) Scrolled();
}

void ScrollView::Show(const Widget& child) {
  const Rect inside = child.Bounds();
  const Rect& viewport = LastBounds();
  // How far the child sticks out at the start, and below at the end. If it does so at both, the
  // start wins.
  const float before = IsHorizontal() ? viewport.x - inside.x : inside.Top() - viewport.Top();
  const float after = IsHorizontal() ? inside.Right() - viewport.Right() : viewport.y - inside.y;
  if (before > 0)
    SetOffset(offset - before);
  else if (after > 0)
    SetOffset(offset + after);
}

bool ScrollView::WantsDrag(Vector2 direction) const {
  const bool isSideways = std::abs(direction.x) > std::abs(direction.y);
  return CanDrag && isSideways == IsHorizontal() && MaxOffset() > 0;
}

void ScrollView::DragBegan(Vector2 point) {
  isHeld = true;
  dragged = speed = 0;
}

void ScrollView::Dragged(Vector2 point, Vector2 by) {
  const float distance = IsHorizontal() ? -by.x : by.y;
  dragged += distance;
  SetOffset(offset + distance);
}

void ScrollView::DragEnded(Vector2 point) { isHeld = false; }

void ScrollView::Update() {
  const auto delta = static_cast<float>(System<Clock>().RealDelta());
  if (isHeld) {
    // Averages with the previous speed: 30 units in 1/60 second are 1800 a second, which lifts a
    // speed of 0 to 900. Holding still halves it each frame, so a pause before release ends the
    // fling.
    if (delta > 0) speed += (std::exchange(dragged, 0.0f) / delta - speed) * 0.5f;
  } else if (speed != 0) {
    const float before = offset;
    SetOffset(offset + speed * delta);
    // Exponential, so that the slowdown doesn't depend on the frame rate.
    speed *= std::exp(-4 * delta);
    if (std::abs(speed) < 20 || offset == before) speed = 0;
  }
}

void ScrollView::LateUpdate() {
  if (offset > 0) SetOffset(offset);  // the content may have become shorter
  RaiseCullEvents();
}

void ScrollView::Arrange(const Rect& bounds) {
  const Vector2 content = ContentSize({bounds.width, bounds.height});
  Rect whole = bounds;
  if (IsHorizontal()) {
    whole.x -= offset;
    whole.width = std::max(bounds.width, content.x);
  } else {
    whole.height = std::max(bounds.height, content.y);
    // y is the lower edge. With a viewport from 0 to 500, content of 1200 and offset 100, it is
    // -600, which puts the content's top 100 above the viewport's.
    whole.y = bounds.Top() - whole.height + offset;
  }
  Stack::Arrange(whole);
}

}  // namespace Engine
