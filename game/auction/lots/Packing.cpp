/*
 * Packs boxes into rows, one row after the other along the area's height. A box goes to the first
 * row that takes it, else to a new one; if neither works, the boxes so far are packed again,
 * deepest first. Pointers to the caller's boxes are kept, so these must stay in place meanwhile.
 */
#include "game/auction/lots/Packing.h"

#include <algorithm>

#include "engine/core/Console.h"

namespace Gavelon::Packing {

void Row::Append(Box& box) {
  // The first box makes the count 1, so parity 1 starts on the left and parity 0 on the right;
  // then the ends alternate.
  const bool goesLeft = ++count % 2 == parity;
  box.X = goesLeft ? usedWidthLeft : Width - usedWidthRight - box.Width;
  box.Y = y;
  (goesLeft ? usedWidthLeft : usedWidthRight) += box.Width;
}

void Distribution::Distribute(std::span<Box> boxes) {
  for (Box& box : boxes)
    if (!InsertBox(box)) LogInfo("Could Not Insert Box");
}

bool Distribution::InsertBox(Box& box) {
  // Noted before it is placed, so a refused box is tried again in later rearrangements.
  insertedBoxes.push_back(&box);
  return PlaceBox(box) || RearrangeBoxes();
}

bool Distribution::PlaceBox(Box& box) {
  if (TryPlaceInExistingRows(box)) return true;
  if (box.Height > areaHeight - usedHeight) return false;
  PlaceInNewRow(box);
  return true;
}

bool Distribution::TryPlaceInExistingRows(Box& box) {
  const auto row = std::ranges::find_if(rows, [&](const Row& candidate) { return candidate.Fits(box); });
  if (row != rows.end()) row->Append(box);
  return row != rows.end();
}

void Distribution::PlaceInNewRow(Box& box) {
  Row& row = rows.emplace_back(areaWidth, box.Height * 1.1f, usedHeight, rnd);
  row.Append(box);
  usedHeight += row.Height;
}

bool Distribution::RearrangeBoxes() {
  std::ranges::stable_sort(insertedBoxes, std::ranges::greater(), &Box::Height);
  rows.clear();
  usedHeight = 0;
  bool placedAll = true;
  // Goes on after a failure, as a shallower box may still fit. One without room keeps its former X
  // and Y.
  for (Box* box : insertedBoxes) placedAll &= PlaceBox(*box);
  return placedAll;
}

}  // namespace Gavelon::Packing
