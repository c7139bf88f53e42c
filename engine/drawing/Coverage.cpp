#include "engine/drawing/Coverage.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>

namespace Engine {

Coverage::Coverage(Vector2 least, Vector2 most)
    : left(int(std::floor(least.x)) - 1),
      top(int(std::floor(least.y)) - 1),
      width(int(std::ceil(most.x)) + 1 - left),
      height(int(std::ceil(most.y)) + 1 - top),
      stride(width + 2),
      cells(size_t(stride) * size_t(height + 1)) {}  // with an empty row, for what lies outside

// An edge records, row by row, how much the coverage changes from one pixel to the next; Finish sums it up.
void Coverage::AddEdge(Vector2 from, Vector2 to) {
  if (from.y == to.y) return;
  const float direction = from.y < to.y ? 1 : -1;
  if (from.y > to.y) std::swap(from, to);
  const float slope = (to.x - from.x) / (to.y - from.y);
  float x = from.x;
  if (from.y < 0) x -= from.y * slope;
  const int last = std::min(height, int(std::ceil(to.y)));
  for (int y = std::max(0, int(from.y)); y < last; ++y) {
    const float part = std::min(float(y + 1), to.y) - std::max(float(y), from.y);
    const float next = x + slope * part, change = part * direction;
    const float low = std::clamp(std::min(x, next), 0.0f, float(width));
    const float high = std::clamp(std::max(x, next), 0.0f, float(width));
    float* row = &cells[Index(0, y)];
    const int first = int(low), end = int(std::ceil(high));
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

void Coverage::AddLine(std::span<const Vector2> points, float lineWidth, bool closed) {
  constexpr size_t arc = 8;
  const float radius = lineWidth / 2;
  const size_t segments = points.size() - (closed ? 0 : 1);
  for (size_t i = 0; i < std::max<size_t>(segments, 1); ++i) {
    const Vector2 from = points[i], to = points[(i + 1) % points.size()];
    const float angle = std::atan2(to.y - from.y, to.x - from.x);
    std::array<Vector2, 2 * (arc + 1)> outline;
    for (size_t k = 0; k <= arc; ++k) {
      const float turn = angle + std::numbers::pi_v<float> * (0.5f + float(k) / arc);
      const Vector2 reach = Vector2{std::cos(turn), std::sin(turn)} * radius;
      outline[k] = from + reach;
      outline[k + arc + 1] = to - reach;
    }
    AddOutline(outline);
  }
}

void Coverage::Finish() {
  for (int y = 0; y < height; ++y) {
    float sum = 0;
    float* row = &cells[Index(0, y)];
    for (int x = 0; x < stride; ++x) {
      sum += row[x];
      row[x] = std::min(std::abs(sum), 1.0f);
    }
  }
}

}  // namespace Engine
