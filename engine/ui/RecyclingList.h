#pragma once

#include <functional>
#include <vector>

#include "engine/core/Scenes.h"
#include "engine/ui/ScrollView.h"

namespace Engine {

// A long list that keeps only as many cells as are visible, and binds them to other items as it scrolls. A cell is
// named after its template and its index: "Item 3".
//
// Whatever a cell starts for one item belongs to the `binding`: subscriptions, tweens, and tasks that take it as their
// first parameter (a Ref<Owner>). The list cancels them when the cell scrolls out of sight or is bound again.
//
//   list.Cell = &itemCell;
//   list.BindCell = [this](Object& cell, int index, Owner& binding) {
//     cell.GetInChildren<Label>()->SetText(items[index].Name);
//     cell.GetInChildren<Button>()->Clicked.Listen(binding, [this, index] { Open(items[index]); });
//   };
//   list.SetCount(items.size());
class RecyclingList : public ScrollView {
 public:
  const Template* Cell = nullptr;
  std::function<void(Object& cell, int index, Owner& binding)> BindCell;
  int Columns = 1;  // each as wide as CellSize, centred in the list

  int Count() const { return count; }
  // Ends all bindings now, and binds the visible cells again in LateUpdate or when the list is enabled. Binding inside
  // the call would be unsafe: a cell's listener that removes its item would be called again, for the next item.
  void SetCount(int newCount);

  Object* CellAt(int index) const;  // null while that item isn't bound
  void Enabled() override { BindVisible(); }
  void LateUpdate() override;

 protected:
  float ContentLength() const override;
  void Arrange(const Rect& bounds) override;

 private:
  class CellState;

  Rect CellBounds(const Rect& bounds, int index) const;
  void BindVisible();
  void UnbindOutside(int first, int end);
  CellState& FreeCell();
  void Bind(int index);

  std::vector<Ref<CellState>> cells;
  int count = 0;
};

}  // namespace Engine
