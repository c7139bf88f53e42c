/*
 * Makes a scrolling row of children come to rest on whole pages. Page numbers are derived from the
 * scroll offset divided by the page width. GoToPage records a target, which Update eases towards
 * until SnapToTarget sets the exact offset and raises Snapped. The start of a drag drops the
 * target, and its end picks a new one.
 */
#include "engine/ui/SnapList.h"

#include <algorithm>
#include <cmath>

#include "engine/core/Clock.h"
#include "engine/core/Runtime.h"

namespace Engine {

namespace {

constexpr float Duration = 0.5f;
constexpr float TurnThreshold = 0.12f;  // a drag longer than this part of a page turns the page

}  // namespace

int SnapList::PageCount() const {
  return static_cast<int>(std::ranges::count_if(GetObject().Children(), &Object::IsSelfActive));
}

float SnapList::ContentLength() const {
  // The last page needs the list's full width around it to rest in the middle: 3 pages of 800 in a
  // list of 1000 give 2600, which leaves 1600 to scroll, the offset of page 2.
  return static_cast<float>(PageCount() - 1) * PageWidthIn(LastBounds()) + LastBounds().width;
}

void SnapList::Arrange(const Rect& bounds) {
  Rect page = bounds;
  page.width = PageWidthIn(bounds);
  page.x += (bounds.width - page.width) / 2 - Offset();
  for (auto& child : GetObject().Children()) {
    SetBounds(*child, page);
    if (child->IsSelfActive()) page.x += page.width;
  }
}

float SnapList::PagePosition() const { return Offset() / std::max(1.0f, PageWidthIn(Bounds())); }

int SnapList::CurrentPage() const { return static_cast<int>(std::lround(PagePosition())); }

void SnapList::Show(const Widget& child) {
  const Rect bounds = Bounds();
  const float distance = child.Bounds().Center().x - bounds.Center().x;
  const auto page = static_cast<int>(std::lround((Offset() + distance) / std::max(1.0f, PageWidthIn(bounds))));
  if (page != CurrentPage()) GoToPage(page, false);
}

void SnapList::GoToPage(int index, bool animated) {
  target = std::clamp(index, 0, std::max(0, PageCount() - 1));
  from = Offset();
  elapsed = animated ? 0 : Duration;
  if (!animated) SnapToTarget();
}

void SnapList::SnapToTarget() {
  // Cleared before the event, so a listener of Snapped can start another move without losing it.
  const int page = std::exchange(target, -1);
  SetOffset(static_cast<float>(page) * PageWidthIn(Bounds()));
  Snapped(page);
}

void SnapList::Update() {
  if (target < 0) return;
  elapsed += static_cast<float>(System<Clock>().Delta());
  if (elapsed >= Duration) return SnapToTarget();
  const float left = 1 - elapsed / Duration;
  const float to = static_cast<float>(target) * PageWidthIn(Bounds());
  // Eases out by the cube: after half the time, an eighth of the way is left.
  SetOffset(to + (from - to) * left * left * left);
}

void SnapList::DragBegan(Vector2 point) {
  target = -1;
  pageAtDragStart = CurrentPage();
}

void SnapList::DragEnded(Vector2 point) {
  const float moved = PagePosition() - static_cast<float>(pageAtDragStart);
  // A move of 0.1 page goes back. One of 0.3 turns one page, as ceil(0.18) is 1, and one of 1.2
  // turns two, as ceil(1.08) is 2.
  GoToPage(std::abs(moved) < TurnThreshold
               ? pageAtDragStart
               : pageAtDragStart + static_cast<int>(moved > 0 ? std::ceil(moved - TurnThreshold)
                                                              : std::floor(moved + TurnThreshold)));
}

}  // namespace Engine
