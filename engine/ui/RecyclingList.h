#pragma once

#include <functional>
#include <vector>

#include "engine/core/Scenes.h"
#include "engine/ui/ScrollView.h"

namespace Engine {

// A long list that keeps only as many cells as are seen, and binds them again as it scrolls. Its cells are named after
// their template and their index: "Item 3".
//
//   list.Cell = &itemCell;
//   list.BindCell = [this](Object& cell, int index) { cell.Get<ItemCell>()->Show(items[index]); };
//   list.SetCount(items.size());
class RecyclingList : public ScrollView {
 public:
  const Template* Cell = nullptr;
  std::function<void(Object& cell, int index)> BindCell;
  int Columns = 1;  // CellSize is the size of a cell; several columns share the width

  int Count() const { return count; }
  void SetCount(int newCount);  // and binds all visible cells again
  void Refill();                // binds all visible cells again, from the start of the list

  Object* CellAt(int index) const;  // none while it isn't seen
  void LateUpdate() override;

 protected:
  float ContentLength() const override;
  void Arrange(const Rect& bounds) override;

 private:
  struct Shown {
    Ref<Object> cell;
    int index = -1;
  };

  Rect CellBounds(const Rect& bounds, int index) const;
  void BindVisible();
  void Bind(int index);

  std::vector<Shown> cells;
  int count = 0;
};

}  // namespace Engine
