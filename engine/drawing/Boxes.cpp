#include "engine/drawing/Boxes.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <cstring>
#include <utility>

namespace Engine {
namespace {

constexpr float ShineWidth = 5;

// The signed distance field of a rounded box around the origin: negative inside.
struct RoundBox {
  float halfWidth, halfHeight, radius;

  float DistanceTo(float x, float y) const {
    const float outX = std::abs(x) - halfWidth + radius, outY = std::abs(y) - halfHeight + radius;
    const float right = std::max(outX, 0.0f), up = std::max(outY, 0.0f);
    const float corner = std::sqrt(right * right + up * up);  // faster than std::hypot
    return corner + std::min(std::max(outX, outY), 0.0f) - radius;
  }
};

Color Lerp(Color from, Color to, float part) {
  return {from.r + (to.r - from.r) * part, from.g + (to.g - from.g) * part, from.b + (to.b - from.b) * part,
          from.a + (to.a - from.a) * part};
}

// Ordered dithering hides the bands of a long gradient.
std::uint8_t Dithered(float channel, int x, int y) {
  constexpr std::array<float, 16> pattern{0, 8, 2, 10, 12, 4, 14, 6, 3, 11, 1, 9, 15, 7, 13, 5};
  const float value = channel * 255 + (pattern[size_t((y & 3) * 4 + (x & 3))] + 0.5f) / 16;
  return std::uint8_t(std::clamp(value, 0.0f, 255.0f));
}

void Put(Pixels& pixels, int x, int y, Color color) {
  std::uint8_t* pixel = pixels.At(x, y);
  pixel[0] = Dithered(color.r, x, y);
  pixel[1] = Dithered(color.g, x, y);
  pixel[2] = Dithered(color.b, x, y);
  pixel[3] = std::uint8_t(std::clamp(color.a * 255 + 0.5f, 0.0f, 255.0f));
}

// A box inside pixels that have a margin on all sides.
struct PixelBox {
  RoundBox shape;
  int margin;
  float scale;

  // How far a pixel is from the edge of the box, with the box moved down by `down`.
  float DistanceTo(int x, int y, float down = 0) const {
    return shape.DistanceTo(float(x - margin) + 0.5f - shape.halfWidth,
                            float(y - margin) + 0.5f - shape.halfHeight - down);
  }
};

float PartInside(float distance) { return std::clamp(0.5f - distance, 0.0f, 1.0f); }

// How deep borders, round corners and light reach into the box.
int RimOf(const BoxStyle& style, const PixelBox& box) {
  return int(std::max(box.shape.radius, style.border * box.scale) + (style.shine != 0 ? ShineWidth * box.scale : 0)) +
         2;
}

// Fills a run with one colour. The dither pattern repeats every four pixels.
void PutRow(Pixels& pixels, int x, int end, int y, Color color) {
  const int patternEnd = std::min(x + 4, end);
  for (; x < patternEnd; ++x) Put(pixels, x, y, color);
  for (; x < end; ++x) std::memcpy(pixels.At(x, y), pixels.At(x - 4, y), 4);
}

// Only the corners are computed pixel by pixel: between them, a shadow is the same along each side.
void DrawShadow(Pixels& pixels, const BoxStyle& style, const PixelBox& box) {
  const float reach = style.shadow * box.scale, depth = style.depth * box.scale, softness = reach * 0.7f;
  const bool isOpaque = style.top.a == 1 && style.bottom.a == 1;
  const int rim = std::min(box.margin + RimOf(style, box), pixels.width / 2), right = pixels.width - rim;
  const auto distanceTo = [&](int x, int y) { return box.DistanceTo(x, y, depth + reach * 0.3f); };
  const auto colorAt = [&](int x, int y) {
    const float part = std::clamp((1 - distanceTo(x, y) / softness) / 2, 0.0f, 1.0f);
    return Color{0.11f, 0.04f, 0.09f, 0.5f * part * part * (3 - 2 * part)};
  };
  const auto put = [&](int from, int to, int y) {
    for (int x = from; x < to; ++x) Put(pixels, x, y, colorAt(x, y));
  };
  for (int y = 0; y < pixels.height; ++y) {
    if (y >= 4 && distanceTo(0, y) == distanceTo(0, y - 4) && distanceTo(rim, y) == distanceTo(rim, y - 4)) {
      std::copy_n(pixels.At(0, y - 4), rim * 4, pixels.At(0, y));
      std::copy_n(pixels.At(0, y - 4) + right * 4, rim * 4, pixels.At(0, y) + right * 4);
    } else {
      put(0, rim, y);
      put(right, pixels.width, y);
    }
    const bool isHidden = isOpaque && y >= rim && y < pixels.height - rim;  // behind the face
    if (isHidden) continue;
    if (distanceTo(rim, y) == distanceTo(pixels.width / 2, y))
      PutRow(pixels, rim, right, y, colorAt(rim, y));
    else
      put(rim, right, y);
  }
}

// Draws the side of the box, which shows below its face.
void DrawSide(Pixels& pixels, const PixelBox& box, Color color, float depth) {
  const int first = pixels.height - box.margin - int(box.shape.radius) - 1;
  const int last = std::min(pixels.height - box.margin + int(std::ceil(depth)), pixels.height);
  for (int y = std::max(first, 0); y < last; ++y)
    for (int x = 0; x < pixels.width; ++x) pixels.Blend(x, y, color, PartInside(box.DistanceTo(x, y, depth)));
}

// The colour of the face at a point near its rim, this far from the edge.
Color Rim(const BoxStyle& style, const PixelBox& box, Color color, int x, int y, float distance) {
  const float border = style.border > 0 ? std::max(style.border * box.scale, 1.0f) : 0;
  if (style.shine != 0) {
    // As in drawn pictures: light falls on what faces up.
    constexpr Color light{1, 1, 0.96f, 1}, shade{0.3f, 0.08f, 0.18f, 1};
    const float width = std::max(ShineWidth * box.scale, 1.0f), inside = PartInside(distance + border);
    float lit = inside - PartInside(box.DistanceTo(x, y, width) + border);
    float dim = inside - PartInside(box.DistanceTo(x, y, -width) + border);
    if (style.shine < 0) std::swap(lit, dim);
    const float opacity = std::exchange(color.a, 1);
    color = Lerp(color, light, std::max(lit, 0.0f) * 0.7f * std::abs(style.shine));
    color = Lerp(color, shade, std::max(dim, 0.0f) * 0.24f * std::abs(style.shine));
    color.a = opacity;
  }
  return border > 0 ? Lerp(color, style.borderColor, std::clamp(distance + border + 0.5f, 0.0f, 1.0f)) : color;
}

void DrawFace(Pixels& pixels, const BoxStyle& style, const PixelBox& box) {
  const int margin = box.margin, right = pixels.width - margin, bottom = pixels.height - margin;
  const int rim = RimOf(style, box);
  for (int y = margin; y < bottom; ++y) {
    const Color row = Lerp(style.top, style.bottom, (float(y - margin) + 0.5f) / float(bottom - margin));
    for (int x = margin; x < right; ++x) {
      const float distance = box.DistanceTo(x, y), inside = PartInside(distance);
      Color color = Rim(style, box, row, x, y, distance);
      if (margin && inside * color.a < 1) {
        pixels.Blend(x, y, color, inside);
        continue;
      }
      color.a *= inside;
      Put(pixels, x, y, color);
      if (x != margin + rim || x >= right - rim) continue;
      PutRow(pixels, x, right - rim, y, color);  // between the rims, a row has one colour
      x = right - rim - 1;
    }
  }
}

}  // namespace

int MarginOf(const BoxStyle& style, float scale) {
  const float reach = style.shadow + style.depth;
  return reach > 0 ? int(std::ceil(reach * scale)) + 1 : 0;
}

Pixels DrawBox(const BoxStyle& style, int width, int height, float scale) {
  const int margin = MarginOf(style, scale);
  Pixels pixels(width + 2 * margin, height + 2 * margin);
  const float halfWidth = float(width) / 2, halfHeight = float(height) / 2, depth = style.depth * scale;
  const PixelBox box{{halfWidth, halfHeight, std::min({style.radius * scale, halfWidth, halfHeight})}, margin, scale};
  if (style.shadow > 0) DrawShadow(pixels, style, box);
  if (style.depth > 0) DrawSide(pixels, box, style.borderColor, depth);
  DrawFace(pixels, style, box);
  return pixels;
}

}  // namespace Engine
