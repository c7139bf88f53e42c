#include "engine/drawing/Boxes.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <utility>

namespace Engine {
namespace {

constexpr float shineWidth = 5;

// The signed distance field of a rounded box around the origin: negative inside.
struct RoundBox {
  float halfWidth, halfHeight, radius;

  float DistanceTo(float x, float y) const {
    const float outX = std::abs(x) - halfWidth + radius, outY = std::abs(y) - halfHeight + radius;
    const float corner = std::hypot(std::max(outX, 0.0f), std::max(outY, 0.0f));
    return corner + std::min(std::max(outX, outY), 0.0f) - radius;
  }
};

Color Lerp(Color from, Color to, float part) {
  return {std::lerp(from.r, to.r, part), std::lerp(from.g, to.g, part), std::lerp(from.b, to.b, part),
          std::lerp(from.a, to.a, part)};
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
  return int(std::max(box.shape.radius, style.border * box.scale) + (style.shine != 0 ? shineWidth * box.scale : 0)) +
         2;
}

void DrawShadow(Pixels& pixels, const BoxStyle& style, const PixelBox& box) {
  const float reach = style.shadow * box.scale, depth = style.depth * box.scale, softness = reach * 0.7f;
  const int hidden = box.margin + RimOf(style, box);  // behind the face
  const bool isOpaque = style.top.a == 1 && style.bottom.a == 1;
  for (int y = 0; y < pixels.height; ++y)
    for (int x = 0; x < pixels.width; ++x) {
      if (isOpaque && x == hidden && y >= hidden && y < pixels.height - hidden) x = std::max(pixels.width - hidden, x);
      const float outside = box.DistanceTo(x, y, depth + reach * 0.3f) / softness;
      const float part = std::clamp((1 - outside) / 2, 0.0f, 1.0f);
      Put(pixels, x, y, {0.11f, 0.04f, 0.09f, 0.5f * part * part * (3 - 2 * part)});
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
    const float width = std::max(shineWidth * box.scale, 1.0f), inside = PartInside(distance + border);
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

// Fills a run with one colour. The dither pattern repeats every four pixels.
void PutRow(Pixels& pixels, int x, int end, int y, Color color) {
  const int patternEnd = std::min(x + 4, end);
  for (; x < patternEnd; ++x) Put(pixels, x, y, color);
  for (; x < end; ++x) std::copy_n(pixels.At(x - 4, y), 4, pixels.At(x, y));
}

void DrawFace(Pixels& pixels, const BoxStyle& style, const PixelBox& box) {
  const int margin = box.margin, right = pixels.width - margin, bottom = pixels.height - margin;
  const int rim = RimOf(style, box);
  for (int y = margin; y < bottom; ++y) {
    const Color row = Lerp(style.top, style.bottom, (float(y - margin) + 0.5f) / float(bottom - margin));
    const bool isPlain = row.a == 1 && y >= margin + rim && y < bottom - rim;
    for (int x = margin; x < right; ++x) {
      if (isPlain && x == margin + rim && x < right - rim) {
        PutRow(pixels, x, right - rim, y, row);
        x = right - rim;
      }
      const float distance = box.DistanceTo(x, y), inside = PartInside(distance);
      Color color = Rim(style, box, row, x, y, distance);
      if (margin && inside * color.a < 1) {
        pixels.Blend(x, y, color, inside);
      } else {
        color.a *= inside;
        Put(pixels, x, y, color);
      }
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
