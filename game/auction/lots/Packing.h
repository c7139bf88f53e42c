#pragma once

#include <span>
#include <vector>

#include "game/auction/lots/LayoutRandom.h"

// Packs footprints into rows on a floor. X runs from the floor's left edge, Y and Height from its back edge to the
// front. Other clients compute the same places, quirks included: a row reserves a tenth more depth than was checked
// for it, so the rows may overrun the floor.
namespace Gavelon::Packing {

struct Box {
  float Width = 0, Height = 0;
  float X = 0, Y = 0;  // set by the packer
};

// A strip across the floor. It is filled from both ends in turn; the generator decides which comes first.
class Row {
 public:
  Row(float width, float height, float top, LayoutRandom& rnd)
      : Width(width), Height(height), y(top), parity(rnd.Next(2)) {}

  float Width, Height;

  float RemainingWidth() const { return Width - usedWidthLeft - usedWidthRight; }
  bool Fits(const Box& box) const { return box.Height <= Height && box.Width < RemainingWidth(); }
  void Append(Box& box);

 private:
  float y;
  int parity;
  int count = 0;
  float usedWidthLeft = 0, usedWidthRight = 0;
};

// The packer of one floor. The boxes and the generator must outlive it.
class Distribution {
 public:
  Distribution(float width, float height, LayoutRandom& random) : areaWidth(width), areaHeight(height), rnd(random) {}

  // Places the boxes in their order. A box that finds no place is logged, and keeps its last coordinates.
  void Distribute(std::span<Box> boxes);
  // Returns false if not all boxes fit, even after they were packed again, the deepest first.
  bool InsertBox(Box& box);

 private:
  bool PlaceBox(Box& box);
  bool TryPlaceInExistingRows(Box& box);
  void PlaceInNewRow(Box& box);
  bool RearrangeBoxes();

  float areaWidth, areaHeight;
  LayoutRandom& rnd;
  std::vector<Row> rows;
  std::vector<Box*> insertedBoxes;
  float usedHeight = 0;
};

}  // namespace Gavelon::Packing
