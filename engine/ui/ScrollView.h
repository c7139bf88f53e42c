#pragma once

#include <functional>
#include <vector>

#include "engine/core/Scenes.h"
#include "engine/ui/Input.h"
#include "engine/ui/Stack.h"

namespace Engine {

// A stack that shows a part of its children; the player drags it, or turns the wheel.
class ScrollView : public Stack, public IDragTarget {
 public:
  ScrollView() {
    CatchesTaps = true;
    Masks = true;
    Alignment = Align::Start;
  }

  bool CanDrag = true;
  Event<> Scrolled;

  // How far the content has moved from its start: down for a vertical list, right for a horizontal one.
  float Offset() const { return offset; }
  float MaxOffset() const;
  void SetOffset(float newOffset);  // kept within the content
  void ScrollToStart() { SetOffset(0); }
  // As far as is needed to show all of the child.
  void Show(const Widget& child);

  void DragBegan(Vector2 point) override;
  void Dragged(Vector2 point, Vector2 by) override;
  void DragEnded(Vector2 point) override;
  void Update() override;
  void LateUpdate() override;

 protected:
  bool IsHorizontal() const { return Direction == Kind::Horizontal; }
  float Length(Vector2 size) const { return IsHorizontal() ? size.x : size.y; }
  virtual float ContentLength() const;
  void Arrange(const Rect& place) override;
  Rect Shifted(const Rect& place) const;

 private:
  void UpdateCulling(Object& object, const Rect& window);

  float offset = 0;
  float speed = 0;  // units a second, after the finger has left
  bool isHeld = false;
};

// A long list that keeps only as many cells as are seen, and binds them again as it scrolls. Its cells are named after
// their template and their index: "Item 3".
//
//   list.Cell = &itemCell;
//   list.Bind = [this](Object& cell, int index) { cell.Get<ItemCell>()->Show(items[index]); };
//   list.SetCount(items.size());
class RecyclingList : public ScrollView {
 public:
  const Template* Cell = nullptr;
  std::function<void(Object& cell, int index)> Bind;
  int Columns = 1;  // CellSize is the size of a cell; several columns share the width

  int Count() const { return count; }
  void SetCount(int newCount);  // and binds all visible cells again
  void Refill();                // binds all visible cells again, from the start of the list

  Object* CellAt(int index) const;  // none while it isn't seen
  void LateUpdate() override;

 protected:
  float ContentLength() const override;
  void Arrange(const Rect& place) override;

 private:
  struct Shown {
    Ref<Object> cell;
    int index = -1;
  };

  Rect CellPlace(const Rect& place, int index) const;
  void BindVisible();

  std::vector<Shown> cells;
  int count = 0;
};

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
  void Arrange(const Rect& place) override;

 private:
  int target = -1;  // the page that it moves to
  float from = 0;
  float elapsed = 0;
  float dragStart = 0;
};

}  // namespace Engine
