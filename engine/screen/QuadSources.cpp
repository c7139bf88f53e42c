/*
 * Rasterizes a picture at its drawn size, halves that for smaller shapes, and caches both in one
 * map.
 */
#include "engine/screen/QuadSources.h"

#include <algorithm>

#include "engine/drawing/Pictures.h"

namespace Engine {
namespace {

// For 1000 shown at 200, this gives 500, then 250, which is less than 400.
int Reduced(int length, float shown) {
  while (length > 1 && float(length) >= 2 * shown) length /= 2;
  return length;
}

}  // namespace

const Pixels& QuadSources::Get(const Picture& picture, StyleHash id, Vector2 drawn, Vector2 shown) {
  // Clearing comes before any reference is taken. Adding `reduced` later leaves `full` valid, as
  // an unordered_map keeps its elements in place.
  if (sources.size() > maxEntries) sources.clear();
  const int width = std::clamp(int(drawn.x), 1, 4096), height = std::clamp(int(drawn.y), 1, 4096);
  Pixels& full = sources[id.Add(width).Add(height).Value()];
  if (full.rgba.empty()) {
    full = Rasterize(picture, width, height);
    full.SpreadColors();
  }

  const int reducedWidth = Reduced(width, shown.x), reducedHeight = Reduced(height, shown.y);
  if (reducedWidth == width && reducedHeight == height) return full;
  Pixels& reduced = sources[id.Add(reducedWidth).Add(reducedHeight).Value()];
  if (reduced.rgba.empty()) {
    reduced = full.Resized(reducedWidth, reducedHeight);
    reduced.SpreadColors();
  }
  return reduced;
}

}  // namespace Engine
