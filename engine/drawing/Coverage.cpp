/*
 * Measures which share of each pixel lies inside polygons and thick lines. Start prepares the
 * grid, the Add methods record signed changes of coverage, and Finish sums these along the rows
 * into values from 0 to 1. FadeOutwards scales finished values, so it must come after Finish. The
 * extents hold the touched columns of each row, which spares the later steps the untouched cells.
 */
#include "engine/drawing/Coverage.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>
#include <optional>

namespace Engine {
namespace {

constexpr float Pi = std::numbers::pi_v<float>;

Vector2 Direction(float angle) { return {std::cos(angle), std::sin(angle)}; }

}  // namespace

void Coverage::Start(Vector2 least, Vector2 most) {
  // Clears what the last shape touched, while the old size and extents still tell where that is.
  // Cells outside the extents are zero already.
  for (int y = 0; y < height; ++y) {
    const auto [from, to] = extents[size_t(y)];
    if (from < to) std::fill_n(&cells[Index(from, y)], to - from, 0.0f);
  }
  left = int(std::floor(least.x)) - 1;
  top = int(std::floor(least.y)) - 1;
  width = int(std::ceil(most.x)) + 1 - left;
  height = int(std::ceil(most.y)) + 1 - top;
  // An edge at the right limit writes to the columns `width` and `width` + 1.
  stride = width + 2;
  // With an empty row, for what lies outside.
  cells.resize(std::max(cells.size(), size_t(stride) * size_t(height + 1)));
  // An empty extent starts at the far right and ends at 0, so the first edge in a row sets both
  // ends through min and max.
  extents.assign(size_t(height), {stride, 0});
}

// An edge records, row by row, how much the coverage changes from one pixel to the next; Finish sums it up.
void Coverage::AddEdge(Vector2 from, Vector2 to) {
  // A horizontal edge doesn't change coverage along a row, and its slope would divide by zero.
  if (from.y == to.y) return;
  const float direction = from.y < to.y ? 1 : -1;
  if (from.y > to.y) std::swap(from, to);
  const float slope = (to.x - from.x) / (to.y - from.y);
  float x = from.x;
  // Moves the start down to row 0: from y = -2 with a slope of 0.5, x grows by 1.
  if (from.y < 0) x -= from.y * slope;
  const int last = std::min(height, int(std::ceil(to.y)));
  for (int y = std::max(0, int(from.y)); y < last; ++y) {
    const float part = std::min(float(y + 1), to.y) - std::max(float(y), from.y);
    const float next = x + slope * part, change = part * direction;
    // An edge left of the grid is moved to its border, not dropped, because the pixels to its
    // right still count as inside.
    const float low = std::clamp(std::min(x, next), 0.0f, float(width));
    const float high = std::clamp(std::max(x, next), 0.0f, float(width));
    float* row = &cells[Index(0, y)];
    const int first = int(low), end = int(std::ceil(high));
    Extent& extent = extents[size_t(y)];
    extent = {std::min(extent.from, first), std::max({extent.to, first + 2, end + 1})};
    // Within one column: a vertical edge at 2.25 adds 0.75 to cell 2 and 0.25 to cell 3, which sum
    // up to 0.75 and then 1.
    if (end <= first + 1) {
      const float beyond = (low + high) / 2 - float(first);
      row[first] += change * (1 - beyond);
      row[first + 1] += change * beyond;
    } else {
      // The area to the right of the edge, pixel by pixel.
      const float perPixel = 1 / (high - low);
      float before = 0;
      for (int i = first; i < end; ++i) {
        const float a = std::max(low, float(i)), b = std::min(high, float(i + 1));
        const float passed = (b - low) * perPixel, started = (a - low) * perPixel;
        const float covered = (b - a) * (started + passed) / 2 + (float(i + 1) - b) * passed;
        row[i] += change * (covered - before);
        before = covered;
      }
      row[end] += change * (1 - before);
    }
    x = next;
  }
}

void Coverage::AddOutline(std::span<const Vector2> points) {
  const Vector2 origin{float(left), float(top)};
  for (size_t i = 0; i < points.size(); ++i) AddEdge(points[i] - origin, points[(i + 1) % points.size()] - origin);
}

// A pie slice that starts at an angle and turns by `sweep`, in either direction.
void Coverage::AddSlice(Vector2 center, float radius, float angle, float sweep) {
  constexpr int stepsPerHalfTurn = 8;
  std::array<Vector2, 2 * stepsPerHalfTurn + 2> outline{center};
  const int steps = std::clamp(int(std::ceil(std::abs(sweep) / Pi * stepsPerHalfTurn)), 1, 2 * stepsPerHalfTurn);
  for (int i = 0; i <= steps; ++i) {
    // Runs from the smaller angle to the larger for either sign of `sweep`. The slice then winds
    // like the rectangles of AddLine, and adds to them instead of cancelling them.
    const float turn = std::min(angle, angle + sweep) + std::abs(sweep) * float(i) / float(steps);
    outline[size_t(i + 1)] = center + Direction(turn) * radius;
  }
  AddOutline(std::span(outline).first(size_t(steps + 2)));
}

// Rectangles, with slices in the gaps between them. Pieces that overlapped at the edge would add up there, and make a
// curve jagged.
void Coverage::AddLine(std::span<const Vector2> points, float lineWidth, bool closed) {
  const float radius = lineWidth / 2;
  const auto addJoint = [&](Vector2 point, float before, float after) {
    // The gap opens on the outer side of the bend. A turn from 0 to 90 degrees needs the slice
    // from -90 to 0. The remainder picks the shorter way round.
    const float turn = std::remainder(after - before, 2 * Pi);
    AddSlice(point, radius, before - std::copysign(Pi / 2, turn), turn);
  };
  std::optional<float> first, last;  // the directions of segments
  // The points must not be empty: the size is unsigned, and the ends are read below.
  for (size_t i = 0; i < points.size() - (closed ? 0 : 1); ++i) {
    const Vector2 from = points[i], to = points[(i + 1) % points.size()];
    if (from == to) continue;
    const float angle = std::atan2(to.y - from.y, to.x - from.x);
    const Vector2 side = Direction(angle + Pi / 2) * radius;
    AddOutline(std::array{from + side, from - side, to - side, to + side});
    if (last) addJoint(from, *last, angle);
    if (!first) first = angle;
    last = angle;
  }
  if (closed && first) return addJoint(points.front(), *last, *first);
  // Half circles round off the ends. If all points coincide, the two halves form a dot.
  AddSlice(points.front(), radius, first.value_or(0) + Pi / 2, Pi);
  AddSlice(points.back(), radius, last.value_or(0) - Pi / 2, Pi);
}

// Must run once per Start, as it overwrites the changes with their sums. The absolute value makes
// the winding direction irrelevant, and overlaps are capped at 1.
void Coverage::Finish() {
  for (int y = 0; y < height; ++y) {
    float sum = 0, covered = 0;
    float* row = &cells[Index(0, y)];
    const auto [from, to] = extents[size_t(y)];
    for (int x = from; x < to; ++x) {
      if (row[x] != 0) covered = std::min(std::abs(sum += row[x]), 1.0f);  // most cells lie between two edges
      row[x] = covered;
    }
  }
}

void Coverage::FadeOutwards(Vector2 least, Vector2 most) {
  // Half a pixel is taken off because a cell is measured at its centre.
  const Vector2 middle = (least + most) * 0.5f - Vector2{float(left) + 0.5f, float(top) + 0.5f};
  const Vector2 perPixel{2 / (most.x - least.x), 2 / (most.y - least.y)};
  for (int y = 0; y < height; ++y) {
    float* row = &cells[Index(0, y)];
    const float down = (float(y) - middle.y) * perPixel.y;
    const auto [from, to] = extents[size_t(y)];
    for (int x = from; x < to; ++x) {
      const float across = (float(x) - middle.x) * perPixel.x;
      // Halfway to a side, 0.75 cubed leaves about 0.42; at the ellipse that touches the box,
      // nothing is left.
      const float rest = std::max(1 - across * across - down * down, 0.0f);
      row[x] *= rest * rest * rest;
    }
  }
}

}  // namespace Engine
