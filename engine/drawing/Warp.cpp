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
constexpr std::uint64_t Channels = 0x00FF00FF00FF00FF;

std::uint64_t Spread(const std::uint8_t* pixel) {
  std::uint32_t packed;
  std::memcpy(&packed, pixel, 4);
  return (packed | std::uint64_t(packed) << 24) & Channels;
}

std::uint64_t Mix(std::uint64_t from, std::uint64_t to, unsigned in256) {
  return (from * (256 - in256) + to * in256) >> 8 & Channels;
}

// Where a pixel of the result lies in the source, in 256ths of a pixel, and how much of it the quadrilateral covers.
struct SourcePoint {
  int x, y;
  float cover;
};

SourcePoint Locate(const Pixels& source, const Mapping& map, int x, int y) {
  const Vector2 point{float(x) + 0.5f, float(y) + 0.5f};
  const float left = map.left.At(point), right = map.right.At(point);
  const float top = map.top.At(point), bottom = map.bottom.At(point);
  const auto fixed = [](float near, float far, int count) {
    const float ratio = std::max(near, 0.0f) / (std::max(near, 0.0f) + std::max(far, 1e-6f));
    return std::clamp(int(ratio * float(count * 256)) - 128, 0, (count - 1) * 256);
  };
  return {fixed(left, right * map.rightWeight, source.width), fixed(top, bottom * map.bottomWeight, source.height),
          std::clamp(std::min({left, right, top, bottom}) + 0.5f, 0.0f, 1.0f)};
}

// Bilinear.
std::uint32_t Sample(const Pixels& source, int x, int y) {
  const std::uint8_t *upper = source.At(x >> 8, y >> 8), *lower = y & 255 ? upper + source.width * 4 : upper;
  const int next = x & 255 ? 4 : 0;
  const std::uint64_t mixed = Mix(Mix(Spread(upper), Spread(upper + next), x & 255),
                                  Mix(Spread(lower), Spread(lower + next), x & 255), y & 255);
  return std::uint32_t(mixed | mixed >> 24);
}

// Perspective costs two divisions. Away from the edges it is computed only at the ends of runs of this many pixels.
constexpr int RunLength = 8;

void SampleRun(const Pixels& source, SourcePoint first, SourcePoint end, std::uint8_t* into) {
  std::array<std::uint32_t, RunLength> run;
  const int stepX = (end.x - first.x) / RunLength, stepY = (end.y - first.y) / RunLength;
  for (int i = 0; i < RunLength; ++i) run[size_t(i)] = Sample(source, first.x + i * stepX, first.y + i * stepY);
  std::memcpy(into, run.data(), sizeof run);
}

void SampleOne(const Pixels& source, SourcePoint point, std::uint8_t* into) {
  const std::uint32_t pixel = Sample(source, point.x, point.y);
  std::memcpy(into, &pixel, 4);
  into[3] = std::uint8_t(float(into[3]) * point.cover);
}

void WarpRow(const Pixels& source, const Mapping& map, int y, Pixels& result) {
  auto [x, to] = map.Span(float(y) + 0.5f, result.width);
  for (SourcePoint point = Locate(source, map, x, y); x < to;) {
    const bool mayRun = point.cover == 1 && x + RunLength < to;
    if (const SourcePoint end = mayRun ? Locate(source, map, x + RunLength, y) : SourcePoint{}; end.cover == 1) {
      SampleRun(source, point, end, result.At(x, y));
      x += RunLength;
      point = end;
    } else {
      SampleOne(source, point, result.At(x, y));
      point = Locate(source, map, ++x, y);
    }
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
