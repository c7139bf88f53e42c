#pragma once

#include "engine/ui/ScrollView.h"

namespace Engine {

// A row of pages as wide as the list; it comes to rest on one of them.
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
  void Arrive();

  int target = -1;  // the page that it moves to
  float from = 0;
  float elapsed = 0;
  int pageBefore = 0;  // when the finger came
};

}  // namespace Engine
