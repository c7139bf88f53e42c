#pragma once

#include <cstddef>
#include <span>
#include <vector>

#include "engine/core/Vector.h"

namespace Engine {

// An anti-aliasing rasterizer: computes the exact part of each pixel that outlines cover. y runs downwards.
// Overlapping outlines count once when they have the same winding direction.
class Coverage {
 public:
  // Begins a new shape, in the memory of the last one. Only the pixels that this rectangle touches are computed.
  void Start(Vector2 least, Vector2 most);

  void AddOutline(std::span<const Vector2> points);
  // A line with round ends and joints.
  void AddLine(std::span<const Vector2> points, float width, bool closed);
  void Finish();
  // After Finish: keeps the coverage in the middle of this rectangle, and fades it to nothing at the ellipse inside it.
  void FadeOutwards(Vector2 least, Vector2 most);

  int Left() const { return left; }
  int Top() const { return top; }
  int Right() const { return left + width; }
  int Bottom() const { return top + height; }

  // After Finish: how much of each pixel is covered, 0 to 1, from Left() to Right(). Nothing is covered outside.
  std::span<const float> Row(int y) const {
    const bool isInside = y >= top && y < top + height;
    return std::span(cells).subspan(Index(0, isInside ? y - top : height), std::size_t(width));
  }
  // The part of that row, as positions in it, outside of which nothing is covered.
  struct Extent {
    int from = 0, to = 0;
  };
  Extent ExtentOf(int y) const {
    const Extent& touched = extents[std::size_t(y - top)];
    return {touched.from, touched.to < width ? touched.to : width};
  }

 private:
  std::size_t Index(int x, int y) const { return std::size_t(y) * std::size_t(stride) + std::size_t(x); }
  void AddEdge(Vector2 from, Vector2 to);
  void AddSlice(Vector2 center, float radius, float angle, float sweep);

  int left = 0, top = 0, width = 0, height = 0, stride = 0;
  std::vector<float> cells;     // zero outside the extents
  std::vector<Extent> extents;  // of the cells that edges have changed, by row
};

}  // namespace Engine
