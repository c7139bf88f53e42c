#include "engine/ui/RecyclingList.h"

#include <algorithm>
#include <cmath>

namespace Engine {

float RecyclingList::ContentLength() const {
  const auto rows = static_cast<float>((count + Columns - 1) / Columns);
  return rows * (Length(CellSize) + Spacing) - (count ? Spacing : 0) + 2 * Padding;
}

Rect RecyclingList::CellBounds(const Rect& bounds, int index) const {
  const auto row = static_cast<float>(index / Columns), column = static_cast<float>(index % Columns);
  const float along = Padding + row * (Length(CellSize) + Spacing) - Offset();
  const float breadth = IsHorizontal() ? CellSize.y : CellSize.x;
  const float room = IsHorizontal() ? bounds.height : bounds.width;
  const float used = static_cast<float>(Columns) * (breadth + Spacing) - Spacing;
  const float aside = (room - used) / 2 + column * (breadth + Spacing);
  if (IsHorizontal()) return {bounds.x + along, bounds.Top() - aside - CellSize.y, CellSize.x, CellSize.y};
  return {bounds.x + aside, bounds.Top() - along - CellSize.y, CellSize.x, CellSize.y};
}

void RecyclingList::Arrange(const Rect& bounds) {
  for (auto& shown : cells)
    if (shown.cell && shown.index >= 0) SetBounds(*shown.cell, CellBounds(bounds, shown.index));
}

void RecyclingList::SetCount(int newCount) {
  count = newCount;
  for (auto& shown : cells) shown.index = -1;
  SetOffset(Offset());
  BindVisible();
}

void RecyclingList::Refill() {
  SetOffset(0);
  SetCount(count);
}

Object* RecyclingList::CellAt(int index) const {
  auto found = std::ranges::find(cells, index, &Shown::index);
  return index < 0 || found == cells.end() ? nullptr : found->cell.Get();
}

void RecyclingList::LateUpdate() {
  BindVisible();
  ScrollView::LateUpdate();
}

void RecyclingList::BindVisible() {
  std::erase_if(cells, [](const Shown& shown) { return !shown.cell; });
  const Rect bounds = Bounds();
  const float step = Length(CellSize) + Spacing;
  const float window = Length({bounds.width, bounds.height});
  const int firstRow = std::max(0, static_cast<int>(std::floor((Offset() - Padding) / step)));
  const int endRow = std::max(0, static_cast<int>(std::ceil((Offset() + window - Padding) / step)));
  const int first = std::min(count, firstRow * Columns);
  const int end = window > 0 ? std::min(count, endRow * Columns) : first;

  for (auto& shown : cells)
    if (shown.index < first || shown.index >= end) shown.index = -1;
  for (int index = first; index < end && index < count; ++index)  // a cell may change the count
    if (!CellAt(index)) Bind(index);
  for (auto& shown : cells)
    if (shown.cell && shown.cell->IsSelfActive() != (shown.index >= 0)) shown.cell->SetActive(shown.index >= 0);
}

void RecyclingList::Bind(int index) {
  auto free = std::ranges::find_if(cells, [](const Shown& shown) { return shown.index < 0 && shown.cell; });
  if (free == cells.end()) free = cells.insert(free, {Instantiate(*Cell, &GetObject()), -1});
  Object& cell = *free->cell;
  free->index = index;
  cell.Name = Cell->name + " " + std::to_string(index);
  cell.SetActive(true);
  BindCell(cell, index);
}

}  // namespace Engine
