#include "engine/drawing/Brush.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "engine/drawing/Coverage.h"

namespace Engine {
namespace {

constexpr Color ink{0.25f, 0.13f, 0.13f, 1};

Color Between(Color from, Color to, float part) {
  return {std::lerp(from.r, to.r, part), std::lerp(from.g, to.g, part), std::lerp(from.b, to.b, part), from.a};
}

void AddArc(std::vector<Vector2>& points, Vector2 center, Vector2 radius, float from, float to, int steps) {
  for (int i = 0; i <= steps; ++i) {
    const float angle = std::lerp(from, to, float(i) / float(steps)) * std::numbers::pi_v<float> / 180;
    points.push_back({center.x + radius.x * std::cos(angle), center.y + radius.y * std::sin(angle)});
  }
}

std::vector<Vector2> Rounded(float x, float y, float width, float height, float radius) {
  radius = std::min({radius, width / 2, height / 2});
  std::vector<Vector2> points;
  const Vector2 round{radius, radius};
  AddArc(points, {x + width - radius, y + radius}, round, -90, 0, 6);
  AddArc(points, {x + width - radius, y + height - radius}, round, 0, 90, 6);
  AddArc(points, {x + radius, y + height - radius}, round, 90, 180, 6);
  AddArc(points, {x + radius, y + radius}, round, 180, 270, 6);
  return points;
}

// A curve through the middles of the sides, bent towards the given points.
std::vector<Vector2> Smooth(const std::vector<Vector2>& corners, bool closed) {
  std::vector<Vector2> points;
  const size_t count = corners.size();
  if (!closed) points.push_back(corners.front());
  for (size_t i = closed ? 0 : 1; i < (closed ? count : count - 1); ++i) {
    const Vector2 before = corners[(i + count - 1) % count], corner = corners[i], after = corners[(i + 1) % count];
    const Vector2 from = !closed && i == 1 ? before : (before + corner) * 0.5f;
    const Vector2 to = !closed && i + 2 == count ? after : (corner + after) * 0.5f;
    for (int k = 1; k <= 8; ++k) {
      const float t = float(k) / 8;
      points.push_back(from * ((1 - t) * (1 - t)) + corner * (2 * t * (1 - t)) + to * (t * t));
    }
  }
  return points;
}

std::vector<Vector2> Star(Vector2 center, float outer, float inner, int spikes) {
  std::vector<Vector2> points;
  for (int i = 0; i < spikes * 2; ++i) {
    const float angle = std::numbers::pi_v<float> * (float(i) / float(spikes) - 0.5f);
    points.push_back(center + Vector2{std::cos(angle), std::sin(angle)} * (i % 2 ? inner : outer));
  }
  return points;
}

std::vector<Vector2> Gear(Vector2 center, float outer, float inner, int teeth) {
  std::vector<Vector2> points;
  for (int i = 0; i < teeth; ++i)
    for (const auto [part, radius] : {std::pair{-0.3f, inner}, {-0.17f, outer}, {0.17f, outer}, {0.3f, inner}}) {
      const float angle = 2 * std::numbers::pi_v<float> * (float(i) + part) / float(teeth);
      points.push_back(center + Vector2{std::sin(angle), std::cos(angle)} * radius);
    }
  return points;
}

}  // namespace

Shape MakeShape(std::string_view kind, const std::vector<float>& numbers) {
  const auto number = [&](size_t i) { return i < numbers.size() ? numbers[i] : 0; };
  const auto pointsFrom = [&](size_t first) {
    std::vector<Vector2> points;
    for (size_t i = first; i + 1 < numbers.size(); i += 2) points.push_back({numbers[i], numbers[i + 1]});
    return points;
  };
  Shape shape;
  if (kind == "all") shape.everywhere = true;
  if (kind == "circle") AddArc(shape.points, {number(0), number(1)}, {number(2), number(2)}, 0, 354, 59);
  if (kind == "oval") AddArc(shape.points, {number(0), number(1)}, {number(2), number(3)}, 0, 354, 59);
  if (kind == "box") shape.points = Rounded(number(0), number(1), number(2), number(3), number(4));
  if (kind == "star") shape.points = Star({number(0), number(1)}, number(2), number(3), int(number(4)));
  if (kind == "gear") shape.points = Gear({number(0), number(1)}, number(2), number(3), int(number(4)));
  if (kind == "shape") shape.points = pointsFrom(0);
  if (kind == "blob") shape.points = Smooth(pointsFrom(0), true);
  if (kind == "line" || kind == "curve") {
    shape.line = number(0);
    shape.points = pointsFrom(1);
    if (kind == "curve" && shape.points.size() > 2) shape.points = Smooth(shape.points, false);
  }
  if (kind == "arc") {
    shape.line = number(0);
    AddArc(shape.points, {number(1), number(2)}, {number(3), number(3)}, number(4), number(5), 24);
  }
  return shape;
}

Color Brush::Mix(const Paint& paint) const {
  const auto found = colors.find(paint.color);
  Color color = found == colors.end() ? Color{1, 0, 1, 1} : found->second;
  color = Between(color, paint.lightness > 0 ? Color{1, 0.97f, 0.88f, 1} : ink, std::abs(paint.lightness));
  color.a = paint.opacity;
  return color;
}

void Brush::FillEverywhere(Color color, bool isFlat) const {
  for (int y = 0; y < pixels.height; ++y) {
    // Like a sky: lighter towards the horizon.
    const float down = isFlat ? 0 : float(y) / float(pixels.height);
    const Color row = Between(color, {1, 0.95f, 0.84f, 1}, down * 0.8f);
    for (int x = 0; x < pixels.width; ++x) pixels.Blend(x, y, row, 1);
  }
}

void Brush::Lay(const Coverage& cover, Color color) const {
  const int left = std::max(cover.Left(), 0), right = std::min(cover.Right(), pixels.width);
  for (int y = std::max(cover.Top(), 0); y < std::min(cover.Bottom(), pixels.height); ++y) {
    const std::span<const float> parts = cover.Row(y);
    for (int x = left; x < right; ++x)
      if (const float part = parts[size_t(x - cover.Left())]; part > 0) pixels.Blend(x, y, color, part);
  }
}

Brush::Placed Brush::PlaceOnPixels(const Shape& shape, float reach) const {
  Placed placed{.line = shape.line * scale};
  for (const Vector2 point : shape.points) {
    const Vector2 pixel = placed.points.emplace_back(ToPixels(point));
    placed.least = {std::min(placed.least.x, pixel.x), std::min(placed.least.y, pixel.y)};
    placed.most = {std::max(placed.most.x, pixel.x), std::max(placed.most.y, pixel.y)};
  }
  const float around = placed.line / 2 + reach;
  placed.least = placed.least - Vector2{around, around};
  placed.most = placed.most + Vector2{around, around};
  return placed;
}

void Brush::Fill(const Shape& shape, const Paint& paint) const {
  const Color color = Mix(paint);
  if (shape.everywhere) return FillEverywhere(color, paint.flat);
  if (shape.points.empty()) return;

  // Large pictures have finer lines.
  const float stroke = scale < 1.5f ? scale : std::sqrt(scale * 1.5f);
  const float outline = paint.flat ? 0 : std::max(inkWidth * stroke, 1.0f);
  const int rim = std::max(1, int(2.4f * stroke + 0.5f));
  const Placed placed = PlaceOnPixels(shape, outline);

  // What lies beyond the picture counts only where it lights or shades a rim.
  const float beyond = float(rim) + 2;
  const Vector2 least{std::max(placed.least.x, -beyond), std::max(placed.least.y, -beyond)};
  const Vector2 most{std::min(placed.most.x, float(pixels.width) + beyond),
                     std::min(placed.most.y, float(pixels.height) + beyond)};
  if (least.x >= most.x || least.y >= most.y) return;

  if (!paint.flat) {
    Coverage edge(least, most);
    edge.AddLine(placed.points, placed.line + outline * (shape.line > 0 ? 2 : 1.6f), shape.line == 0);
    edge.Finish();
    Color inked = Between(ink, color, 0.16f);
    inked.a = color.a;
    Lay(edge, inked);
  }
  Coverage inside(least, most);
  shape.line > 0 ? inside.AddLine(placed.points, placed.line, false) : inside.AddOutline(placed.points);
  inside.Finish();
  if (paint.flat) return Lay(inside, color);
  Light(inside, color, rim, placed.least.y, placed.most.y);
}

void Brush::Light(const Coverage& inside, Color color, int rim, float top, float bottom) const {
  // Shade is a deeper colour, not a greyer one.
  const Color light = Between(color, {1, 0.96f, 0.8f, 1}, 0.18f);
  const Color shade{color.r * 0.93f, color.g * 0.82f, color.b * 0.78f, color.a};
  const int left = std::max(inside.Left(), 0), right = std::min(inside.Right(), pixels.width);
  for (int y = std::max(inside.Top(), 0); y < std::min(inside.Bottom(), pixels.height); ++y) {
    const Color body = Between(light, shade, std::clamp((float(y) - top) / (bottom - top), 0.0f, 1.0f));
    const auto parts = inside.Row(y), above = inside.Row(y - rim), below = inside.Row(y + rim);
    for (int x = left; x < right; ++x) {
      const size_t i = size_t(x - inside.Left());
      if (parts[i] <= 0) continue;
      Color lit = body;
      if (above[i] < parts[i]) lit = Between(lit, {1, 1, 0.94f, 1}, (parts[i] - above[i]) * 0.42f);
      if (below[i] < parts[i]) lit = Between(lit, {0.3f, 0.08f, 0.18f, 1}, (parts[i] - below[i]) * 0.26f);
      pixels.Blend(x, y, lit, parts[i]);
    }
  }
}

}  // namespace Engine
