#pragma once

#include "engine/ui/ScrollView.h"

namespace Engine {

// A row of pages. Scrolling snaps to a page, which rests in the middle of the list.
class SnapList : public ScrollView {
 public:
  SnapList() { Direction = Kind::Horizontal; }

  float PageWidth = 0;  // 0: as wide as the list. With less, the neighbours of a page peek in

  Event<int> Snapped;  // with the index of the page on which it came to rest

  int PageCount() const;
  int CurrentPage() const;
  float PagePosition() const;  // like CurrentPage, with the fraction between two pages
  void GoToPage(int index, bool animated = true);
  void Show(const Widget& child) override;  // jumps to its page

  void DragBegan(Vector2 point) override;
  void DragEnded(Vector2 point) override;
  void Update() override;

 protected:
  float ContentLength() const override;
  void Arrange(const Rect& bounds) override;

 private:
  float PageWidthIn(const Rect& bounds) const { return PageWidth > 0 ? PageWidth : bounds.width; }
  void SnapToTarget();

  int target = -1;  // the page that the list is scrolling to, or -1
  float from = 0;
  float elapsed = 0;
  int pageAtDragStart = 0;  // when the drag began
};

}  // namespace Engine
