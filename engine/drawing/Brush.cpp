/*
 * Builds outlines from a shape's name and numbers, and paints them into pixels with an ink line, a
 * vertical gradient and a lit and shaded rim. MakeShape finds the name in a table, checks how many
 * numbers came and calls the builder. Brush::Fill then converts the points to pixels, lets
 * Coverage measure how much of each pixel is covered, and blends colours by that measure. The ink
 * goes first and the body over it; both passes reuse one Coverage, so the first must be blended
 * before the second starts.
 */
#include "engine/drawing/Brush.h"

#include <algorithm>
#include <cmath>
#include <fmt/format.h>
#include <numbers>

#include "engine/data/Text.h"
#include "engine/drawing/Coverage.h"

namespace Engine {
namespace {

// Tones with a negative lightness also move towards this colour.
constexpr Color Ink{0.25f, 0.13f, 0.13f, 1};

// Keeps the opacity of `from`, so mixing in light or ink doesn't change how transparent a paint
// is. Gradient::At has to blend the opacity separately.
Color Lerp(Color from, Color to, float part) {
  return {from.r + (to.r - from.r) * part, from.g + (to.g - from.g) * part, from.b + (to.b - from.b) * part, from.a};
}

// Angles are in degrees and, as y points downwards, grow clockwise on the screen. Both ends are
// included, which makes steps + 1 points; steps must be above 0.
void AddArc(std::vector<Vector2>& points, Vector2 center, Vector2 radius, float from, float to, int steps) {
  for (int i = 0; i <= steps; ++i) {
    const float angle = std::lerp(from, to, float(i) / float(steps)) * std::numbers::pi_v<float> / 180;
    points.push_back({center.x + radius.x * std::cos(angle), center.y + radius.y * std::sin(angle)});
  }
}

std::vector<Vector2> Rounded(float x, float y, float width, float height, float radius) {
  // A larger radius would make neighbouring corners overlap: a box of 10 x 4 gets at most 2.
  radius = std::min({radius, width / 2, height / 2});
  std::vector<Vector2> points;
  const Vector2 round{radius, radius};
  // The corners follow clockwise from the upper right. The straight sides need no points of their
  // own, because the end of one arc is joined to the start of the next.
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
    // An open curve has to reach its end points, so its first and last pieces start or end there
    // instead of at the middle of a side. With three points, a single piece runs from the first to
    // the last.
    const Vector2 from = !closed && i == 1 ? before : (before + corner) * 0.5f;
    const Vector2 to = !closed && i + 2 == count ? after : (corner + after) * 0.5f;
    // Starts at 1, since the point at 0 is already the end of the piece before. At t = 0.5 the
    // weights are 1/4, 1/2 and 1/4.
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
    // The first spike points up, at -90 degrees. Five spikes give ten points, 36 degrees apart,
    // alternately outer and inner.
    const float angle = std::numbers::pi_v<float> * (float(i) / float(spikes) - 0.5f);
    points.push_back(center + Vector2{std::cos(angle), std::sin(angle)} * (i % 2 ? inner : outer));
  }
  return points;
}

std::vector<Vector2> Gear(Vector2 center, float outer, float inner, int teeth) {
  std::vector<Vector2> points;
  for (int i = 0; i < teeth; ++i)
    for (const auto [part, radius] : {std::pair{-0.3f, inner}, {-0.17f, outer}, {0.17f, outer}, {0.3f, inner}}) {
      // The parts are shares of the angle between two teeth: with 8 teeth that is 45 degrees, and
      // the top of a tooth reaches 7.65 degrees to either side of its middle. Sine and cosine are
      // swapped, so the first tooth points down.
      const float angle = 2 * std::numbers::pi_v<float> * (float(i) + part) / float(teeth);
      points.push_back(center + Vector2{std::sin(angle), std::cos(angle)} * radius);
    }
  return points;
}

std::vector<Vector2> Arc(Vector2 center, Vector2 radius, float from, float to, int steps) {
  std::vector<Vector2> points;
  AddArc(points, center, radius, from, to, steps);
  return points;
}

using Numbers = std::span<const float>;

// Needs an even count, or the last step reads past the end. ShapeKind::Accepts ensures this.
std::vector<Vector2> Points(Numbers numbers) {
  std::vector<Vector2> points;
  for (size_t i = 0; i < numbers.size(); i += 2) points.push_back({numbers[i], numbers[i + 1]});
  return points;
}

// The parameter words serve twice: they give the count that Accepts checks, and MakeShape quotes
// them in its error message.
struct ShapeKind {
  std::string_view name;
  std::string_view parameters;  // "..." at the end allows more points
  Shape (*make)(Numbers);

  // Extra numbers must come in pairs. "WIDTH X Y X Y ..." has five words, so it takes 5, 7 or 9
  // numbers but not 6.
  bool Accepts(size_t count) const {
    const bool isOpen = parameters.ends_with("...");
    const size_t required = SplitWords(parameters, " .").size();
    return count == required || (isOpen && count > required && (count - required) % 2 == 0);
  }
};

// Circles and ovals stop at 354 degrees: 60 points, 6 degrees apart, since the outline closes
// itself and 360 would repeat the first point.
constexpr ShapeKind ShapeKinds[] = {
    {"all", "", [](Numbers) { return Shape{.everywhere = true}; }},
    {"circle", "X Y R", [](Numbers n) { return Shape{Arc({n[0], n[1]}, {n[2], n[2]}, 0, 354, 59)}; }},
    {"oval", "X Y RX RY", [](Numbers n) { return Shape{Arc({n[0], n[1]}, {n[2], n[3]}, 0, 354, 59)}; }},
    {"box", "X Y WIDTH HEIGHT RADIUS", [](Numbers n) { return Shape{Rounded(n[0], n[1], n[2], n[3], n[4])}; }},
    {"star", "X Y OUTER INNER SPIKES", [](Numbers n) { return Shape{Star({n[0], n[1]}, n[2], n[3], int(n[4]))}; }},
    {"gear", "X Y OUTER INNER SPIKES", [](Numbers n) { return Shape{Gear({n[0], n[1]}, n[2], n[3], int(n[4]))}; }},
    {"shape", "X Y X Y X Y ...", [](Numbers n) { return Shape{Points(n)}; }},
    {"blob", "X Y X Y X Y ...", [](Numbers n) { return Shape{Smooth(Points(n), true)}; }},
    {"line", "WIDTH X Y X Y ...", [](Numbers n) { return Shape{Points(n.subspan(1)), n[0]}; }},
    {"curve", "WIDTH X Y X Y X Y ...", [](Numbers n) { return Shape{Smooth(Points(n.subspan(1)), false), n[0]}; }},
    {"arc", "WIDTH X Y R FROM TO",
     [](Numbers n) { return Shape{Arc({n[1], n[2]}, {n[3], n[3]}, n[4], n[5], 24), n[0]}; }},
};

}  // namespace

std::expected<Shape, std::string> MakeShape(std::string_view name, std::span<const float> numbers) {
  const auto* kind = std::ranges::find(ShapeKinds, name, &ShapeKind::name);
  if (kind == std::end(ShapeKinds)) return std::unexpected(fmt::format("unknown shape \"{}\"", name));
  // The builders index their numbers unchecked, so the count has to be right before one is called.
  if (kind->Accepts(numbers.size())) return kind->make(numbers);
  return std::unexpected(fmt::format("\"{}\" takes {}", name, kind->parameters.empty() ? "nothing" : kind->parameters));
}

Color Brush::ColorOf(const Tone& tone) const {
  const auto found = colors.find(tone.color);
  // An unknown name doesn't fail; it gives a glaring magenta.
  Color color = found == colors.end() ? Color{1, 0, 1, 1} : found->second;
  // The sign chooses between a warm white and ink, the size says how far to go: at 1 or -1 nothing
  // of the named colour is left.
  color = Lerp(color, tone.lightness > 0 ? Color{1, 0.97f, 0.88f, 1} : Ink, std::abs(tone.lightness));
  color.a = tone.opacity;
  return color;
}

Color Brush::Gradient::At(int y) const {
  // Rows outside the range take the nearest end colour, and a range without height takes the
  // first, which avoids a division by zero.
  const float part = bottom > top ? std::clamp((float(y) - top) / (bottom - top), 0.0f, 1.0f) : 0;
  Color color = Lerp(from, to, part);
  color.a = std::lerp(from.a, to.a, part);
  return color;
}

Brush::Gradient Brush::GradientOf(const Paint& paint, float top, float bottom) const {
  const Color color = ColorOf(paint.tone);
  // An explicit second colour wins over `flat`, so a flat paint can still have a gradient.
  if (paint.bottom) return {color, ColorOf(*paint.bottom), top, bottom};
  if (paint.flat) return {color, color, top, bottom};
  // Shade is a deeper colour, not a greyer one.
  const Color shade{color.r * 0.93f, color.g * 0.82f, color.b * 0.78f, color.a};
  return {Lerp(color, {1, 0.96f, 0.8f, 1}, 0.18f), shade, top, bottom};
}

void Brush::FillEverywhere(const Gradient& gradient) const {
  const std::vector<float> whole(size_t(pixels.width), 1);
  for (int y = 0; y < pixels.height; ++y) pixels.BlendRow(0, y, gradient.At(y), whole);
}

void Brush::FillFlat(const Coverage& cover, const Gradient& gradient) const {
  for (int y = std::max(cover.Top(), 0); y < std::min(cover.Bottom(), pixels.height); ++y)
    if (const auto [from, to] = cover.ExtentOf(y); from < to)
      pixels.BlendRow(cover.Left() + from, y, gradient.At(y), cover.Row(y).subspan(size_t(from), size_t(to - from)));
}

Brush::PixelShape Brush::ToPixelShape(const Shape& shape, float reach) const {
  PixelShape placed{.line = shape.line * scale};
  for (const Vector2 point : shape.points) {
    const Vector2 pixel = placed.points.emplace_back(ToPixels(point));
    placed.least = {std::min(placed.least.x, pixel.x), std::min(placed.least.y, pixel.y)};
    placed.most = {std::max(placed.most.x, pixel.x), std::max(placed.most.y, pixel.y)};
  }
  // Half of a line's width lies on either side of its points.
  const float around = placed.line / 2 + reach;
  placed.least = placed.least - Vector2{around, around};
  placed.most = placed.most + Vector2{around, around};
  return placed;
}

void Brush::Fill(const Shape& shape, const Paint& paint) const {
  if (shape.everywhere) return FillEverywhere(GradientOf(paint, 0, float(pixels.height)));
  if (shape.points.empty()) return;

  // Large pictures have finer lines.
  const float stroke = pen * (scale < 1.5f ? scale : std::sqrt(scale * 1.5f));
  // With a scale of 6 and a pen of 1, the stroke is sqrt(9) = 3 and the outline 7.8 pixels. In
  // small pictures it stays at least one pixel wide.
  const float outline = paint.flat ? 0 : std::max(inkWidth * stroke, 1.0f);
  const int rim = std::max(1, int(2.4f * stroke + 0.5f));
  const PixelShape placed = ToPixelShape(shape, outline);

  // The shape is clipped just outside the picture, where it still affects the light on a rim.
  const float beyond = float(rim) + 2;
  const Vector2 least{std::max(placed.least.x, -beyond), std::max(placed.least.y, -beyond)};
  const Vector2 most{std::min(placed.most.x, float(pixels.width) + beyond),
                     std::min(placed.most.y, float(pixels.height) + beyond)};
  if (least.x >= most.x || least.y >= most.y) return;

  thread_local Coverage cover;  // keeps its memory: mapping new memory would take longer than the arithmetic
  if (!paint.flat) {
    cover.Start(least, most);
    // A line grows by the outline on both sides. On a closed shape the ink is centred on the edge,
    // so 0.8 of the outline's width shows outside, and the body is painted over the inner half.
    cover.AddLine(placed.points, placed.line + outline * (shape.line > 0 ? 2 : 1.6f), shape.line == 0);
    cover.Finish();
    const Color color = ColorOf(paint.tone);
    Color inked = Lerp(Ink, color, 0.16f);
    inked.a = color.a;
    FillFlat(cover, {inked, inked});
  }
  cover.Start(least, most);
  shape.line > 0 ? cover.AddLine(placed.points, placed.line, false) : cover.AddOutline(placed.points);
  cover.Finish();
  // The fade and the gradient use the unclipped box; with the clipped one they would shift when
  // part of the shape lies outside the picture.
  if (paint.glows) cover.FadeOutwards(placed.least, placed.most);
  const Gradient gradient = GradientOf(paint, placed.least.y, placed.most.y);
  paint.flat ? FillFlat(cover, gradient) : FillShaded(cover, gradient, rim);
}

// Compares each row with those `rim` pixels above and below. Less coverage above means an upper
// edge, which gets light; less below means a lower edge, which gets shade.
void Brush::FillShaded(const Coverage& inside, const Gradient& gradient, int rim) const {
  for (int y = std::max(inside.Top(), 0); y < std::min(inside.Bottom(), pixels.height); ++y) {
    const Color body = gradient.At(y);
    const auto parts = inside.Row(y), above = inside.Row(y - rim), below = inside.Row(y + rim);
    const auto isPlain = [&](size_t i) { return above[i] >= parts[i] && below[i] >= parts[i]; };
    const auto [from, to] = inside.ExtentOf(y);
    // A shape that ends left of the picture would give a negative end, which would become huge as
    // a size_t.
    const auto end = size_t(std::max(std::min(to, pixels.width - inside.Left()), 0));
    for (auto i = size_t(std::max(from, -inside.Left())); i < end; ++i) {
      const size_t plain = i;
      while (i < end && isPlain(i)) ++i;
      // Runs without a rim share one colour and are blended in one call; the pixel that ended the
      // run is handled below.
      if (i > plain) pixels.BlendRow(inside.Left() + int(plain), y, body, parts.subspan(plain, i - plain));
      if (i == end) break;
      Color lit = body;
      // A fully covered pixel with nothing above it moves 42% towards the light. Thin parts can
      // get both light and shade.
      if (above[i] < parts[i]) lit = Lerp(lit, {1, 1, 0.94f, 1}, (parts[i] - above[i]) * 0.42f);
      if (below[i] < parts[i]) lit = Lerp(lit, {0.3f, 0.08f, 0.18f, 1}, (parts[i] - below[i]) * 0.26f);
      pixels.Blend(inside.Left() + int(i), y, lit, parts[i]);
    }
  }
}

}  // namespace Engine
