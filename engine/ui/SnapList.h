#pragma once

#include "engine/ui/ScrollView.h"

namespace Engine {

// A row of pages, each as wide as the list. Scrolling snaps to a page.
class SnapList : public ScrollView {
 public:
  SnapList() { Direction = Kind::Horizontal; }

  Event<int> Snapped;  // with the index of the page on which it came to rest

  int PageCount() const;
  int CurrentPage() const;
  void GoToPage(int index, bool animated = true);

  void DragBegan(Vector2 point) override;
  void DragEnded(Vector2 point) override;
  void Update() override;

 protected:
  float ContentLength() const override;
  void Arrange(const Rect& bounds) override;

 private:
  void SnapToTarget();

  int target = -1;  // the page that the list is scrolling to, or -1
  float from = 0;
  float elapsed = 0;
  int pageAtDragStart = 0;  // when the drag began
};

}  // namespace Engine
