#include "engine/drawing/Warp.h"

#include <algorithm>
#include <cmath>
#include <cstring>

namespace Engine {
namespace {

using Corners = std::array<Vector2, 4>;

// The signed distance from the line through two points.
struct Edge {
  Edge(Vector2 from, Vector2 to, Vector2 inside) : normal{to.y - from.y, from.x - to.x} {
    normal = normal * (1 / std::hypot(normal.x, normal.y));
    offset = -At(from);
    if (At(inside) < 0) normal = normal * -1, offset = -offset;
  }

  float At(Vector2 point) const { return normal.x * point.x + normal.y * point.y + offset; }

  Vector2 normal;
  float offset = 0;
};

// In perspective, a point's coordinates in the picture are ratios of its distances from the edges:
// u = left / (left + right) and v = top / (top + bottom), once each distance has its weight.
struct Mapping {
  Mapping(const Corners& c, Vector2 inside)
      : left(c[0], c[3], inside), right(c[1], c[2], inside), top(c[3], c[2], inside), bottom(c[0], c[1], inside) {
    // The diagonals cross in the middle of the picture.
    const Edge diagonal(c[0], c[2], c[1]);
    const Vector2 middle = c[1] + (c[3] - c[1]) * (diagonal.At(c[1]) / (diagonal.At(c[1]) - diagonal.At(c[3])));
    rightWeight = left.At(middle) / right.At(middle);
    bottomWeight = top.At(middle) / bottom.At(middle);
  }

  bool IsDegenerate() const {
    return !(rightWeight > 0 && bottomWeight > 0 && std::isfinite(rightWeight + bottomWeight));
  }

  // The columns of a row that the quadrilateral may touch.
  std::pair<int, int> Span(float y, int width) const {
    float from = 0, to = float(width);
    for (const Edge& edge : {left, right, top, bottom}) {
      const float atZero = edge.At({0, y}) + 0.5f;
      if (edge.normal.x > 0)
        from = std::max(from, -atZero / edge.normal.x);
      else if (edge.normal.x < 0)
        to = std::min(to, -atZero / edge.normal.x);
      else if (atZero <= 0)
        to = 0;
    }
    return from < to ? std::pair(int(from), int(std::ceil(to))) : std::pair(0, 0);
  }

  Edge left, right, top, bottom;
  float rightWeight, bottomWeight;
};

// A pixel with 16 bits for each channel, so that one multiplication weighs all four.
constexpr std::uint64_t channels = 0x00FF00FF00FF00FF;

std::uint64_t Spread(const std::uint8_t* pixel) {
  std::uint32_t packed;
  std::memcpy(&packed, pixel, 4);
  return (packed | std::uint64_t(packed) << 24) & channels;
}

std::uint64_t Mix(std::uint64_t from, std::uint64_t to, unsigned in256) {
  return (from * (256 - in256) + to * in256) >> 8 & channels;
}

// Bilinear; u and v run from 0 to 1.
void Sample(const Pixels& source, float u, float v, std::uint8_t* into) {
  const auto fixed = [](float part, int count) {
    return std::clamp(int(part * float(count * 256)) - 128, 0, (count - 1) * 256);
  };
  const int x = fixed(u, source.width), y = fixed(v, source.height);
  const std::uint8_t *upper = source.At(x >> 8, y >> 8), *lower = y & 255 ? upper + source.width * 4 : upper;
  const int next = x & 255 ? 4 : 0;
  const std::uint64_t mixed = Mix(Mix(Spread(upper), Spread(upper + next), x & 255),
                                  Mix(Spread(lower), Spread(lower + next), x & 255), y & 255);
  const auto packed = std::uint32_t(mixed | mixed >> 24);
  std::memcpy(into, &packed, 4);
}

void WarpRow(const Pixels& source, const Mapping& map, int y, Pixels& result) {
  const auto [from, to] = map.Span(float(y) + 0.5f, result.width);
  for (int x = from; x < to; ++x) {
    const Vector2 point{float(x) + 0.5f, float(y) + 0.5f};
    const float left = map.left.At(point), right = map.right.At(point);
    const float top = map.top.At(point), bottom = map.bottom.At(point);
    const auto ratio = [](float near, float far) {
      return std::max(near, 0.0f) / (std::max(near, 0.0f) + std::max(far, 1e-6f));
    };
    std::uint8_t* pixel = result.At(x, y);
    Sample(source, ratio(left, right * map.rightWeight), ratio(top, bottom * map.bottomWeight), pixel);
    const float cover = std::min(std::min(left, right), std::min(top, bottom)) + 0.5f;
    if (cover < 1) pixel[3] = std::uint8_t(float(pixel[3]) * std::max(cover, 0.0f));
  }
}

}  // namespace

Pixels Warp(const Pixels& source, const Corners& corners, int width, int height) {
  Pixels result(width, height);
  const Mapping map(corners, (corners[0] + corners[1] + corners[2] + corners[3]) * 0.25f);
  if (source.rgba.empty() || map.IsDegenerate()) return result;
  for (int y = 0; y < height; ++y) WarpRow(source, map, y, result);
  return result;
}

}  // namespace Engine
