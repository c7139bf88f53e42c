/*
 * Shows a long list with few cells. BindVisible turns the scroll offset into a range of indices,
 * unbinds the cells outside it, and binds a free or new cell to each index that lacks one; Arrange
 * then places cells by their index. Ending a binding and calling BindCell can both run code that
 * changes the list, so the loops check cells and count again at each step.
 */
#include "engine/ui/RecyclingList.h"

#include <algorithm>
#include <cmath>
#include <memory>

namespace Engine {

// Which item a cell shows. It is a component of the cell, so that the binding also ends when the cell is destroyed.
class RecyclingList::CellState final : public Component {
 public:
  struct Binding final : Owner {};

  int Index = -1;  // -1: the cell is free
  std::shared_ptr<Binding> CurrentBinding;

  // The index goes first, so that code run by the end of the binding already sees the cell as
  // free.
  void Unbind() {
    Index = -1;
    CurrentBinding.reset();
  }
  void Destroyed() override { Unbind(); }
};

float RecyclingList::ContentLength() const {
  // Rounds up: 7 items in 3 columns make 3 rows. The last row has no spacing after it.
  const auto rows = static_cast<float>((count + Columns - 1) / Columns);
  return rows * (Length(CellSize) + Spacing) - (count ? Spacing : 0) + 2 * Padding;
}

Rect RecyclingList::CellBounds(const Rect& bounds, int index) const {
  const auto row = static_cast<float>(index / Columns), column = static_cast<float>(index % Columns);
  const float along = Padding + row * (Length(CellSize) + Spacing) - Offset();
  const float breadth = IsHorizontal() ? CellSize.y : CellSize.x;
  const float room = IsHorizontal() ? bounds.height : bounds.width;
  const float used = static_cast<float>(Columns) * (breadth + Spacing) - Spacing;
  // Centres the columns: two of 300 with spacing 20 use 620 of a room of 1000, and so start at 190
  // and 510.
  const float aside = (room - used) / 2 + column * (breadth + Spacing);
  if (IsHorizontal()) return {bounds.x + along, bounds.Top() - aside - CellSize.y, CellSize.x, CellSize.y};
  return {bounds.x + aside, bounds.Top() - along - CellSize.y, CellSize.x, CellSize.y};
}

void RecyclingList::Arrange(const Rect& bounds) {
  for (auto& cell : cells)
    if (cell && cell->Index >= 0) SetBounds(cell->GetObject(), CellBounds(bounds, cell->Index));
}

void RecyclingList::SetCount(int newCount) {
  count = newCount;
  // An empty range, so every cell is outside it and loses its binding.
  UnbindOutside(0, 0);
  SetOffset(Offset());
}

Object* RecyclingList::CellAt(int index) const {
  auto found = std::ranges::find_if(cells, [&](auto& cell) { return cell && cell->Index == index; });
  // Free cells have index -1, so without the check a search for -1 would find one of them.
  return index < 0 || found == cells.end() ? nullptr : &(*found)->GetObject();
}

void RecyclingList::LateUpdate() {
  BindVisible();
  ScrollView::LateUpdate();
}

void RecyclingList::BindVisible() {
  std::erase_if(cells, [](auto& cell) { return !cell; });
  const Rect bounds = Bounds();
  const float step = Length(CellSize) + Spacing;
  const float viewport = Length({bounds.width, bounds.height});
  // With a step of 120, no padding, a viewport of 500 and offset 250, rows 2 to 6 are bound:
  // floor(2.08) to ceil(6.25), the end excluded. Offsets smaller than the padding would give
  // negative rows, hence the max.
  const int firstRow = std::max(0, static_cast<int>(std::floor((Offset() - Padding) / step)));
  const int endRow = std::max(0, static_cast<int>(std::ceil((Offset() + viewport - Padding) / step)));
  const int first = std::min(count, firstRow * Columns);
  // Without a size yet, nothing counts as visible.
  const int end = viewport > 0 ? std::min(count, endRow * Columns) : first;

  // Comes before the binding, so that cells that have just scrolled out are reused instead of new
  // ones being made.
  UnbindOutside(first, end);
  for (int index = first; index < end && index < count; ++index)  // a cell may change the count
    if (!CellAt(index)) Bind(index);
  // Done last, so that a cell reused in this pass isn't switched off and on again.
  for (auto& cell : cells)
    if (cell && cell->Index < 0) cell->GetObject().SetActive(false);
}

void RecyclingList::UnbindOutside(int first, int end) {
  for (size_t i = 0; i < cells.size(); ++i)  // by index: the end of a binding may run code that changes the list
    if (cells[i] && (cells[i]->Index < first || cells[i]->Index >= end)) cells[i]->Unbind();
}

RecyclingList::CellState& RecyclingList::FreeCell() {
  auto free = std::ranges::find_if(cells, [](auto& cell) { return cell && cell->Index < 0; });
  return free != cells.end() ? **free : *cells.emplace_back(Instantiate(*Cell, &GetObject()).Add<CellState>());
}

void RecyclingList::Bind(int index) {
  CellState& state = FreeCell();
  const auto binding = std::make_shared<CellState::Binding>();  // outlives a BindCell that changes the count
  // Set before BindCell runs, so that a SetCount inside it finds this cell and ends its binding
  // too.
  state.Index = index;
  state.CurrentBinding = binding;
  Object& cell = state.GetObject();
  cell.Name = Cell->name + " " + std::to_string(index);
  cell.SetActive(true);
  BindCell(cell, index, *binding);
}

}  // namespace Engine
