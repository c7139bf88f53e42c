/*
 * Paints a box with round corners, a vertical gradient, a border and a soft shadow into pixels,
 * without the renderer. The shadow fills the whole picture first, and the box is then laid over
 * it, shifted by the margin. Both take their smooth edges from the distance between a pixel's
 * centre and the outline.
 */
#include "engine/screen/Boxes.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace Engine {
namespace {

// A box with round corners around the origin; its distance is below 0 inside.
struct RoundBox {
  float halfWidth, halfHeight, radius;

  float DistanceTo(float x, float y) const {
    // With half sizes of 50 and 20 and a radius of 10, the point (50, 0) gives 10 and -10, so its
    // distance is 10 - 10 = 0: it lies on the outline. The corner (50, 20) gives 10 and 10, so
    // hypot makes it about 14.1 - 10 = 4.1 outside.
    const float outX = std::abs(x) - halfWidth + radius, outY = std::abs(y) - halfHeight + radius;
    const float corner = std::hypot(std::max(outX, 0.0f), std::max(outY, 0.0f));
    return corner + std::min(std::max(outX, outY), 0.0f) - radius;
  }
};

Color Between(Color from, Color to, float part) {
  return {std::lerp(from.r, to.r, part), std::lerp(from.g, to.g, part), std::lerp(from.b, to.b, part),
          std::lerp(from.a, to.a, part)};
}

// A pattern of less than one step of colour hides the bands of a long gradient.
std::uint8_t Dithered(float channel, int x, int y) {
  constexpr std::array<float, 16> pattern{0, 8, 2, 10, 12, 4, 14, 6, 3, 11, 1, 9, 15, 7, 13, 5};
  // Adds between 1/32 and 31/32 before the fraction is cut off. A value of 100.25 becomes 101 in 4
  // of 16 pixels and 100 in the others, which is right on average.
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

void DrawShadow(Pixels& pixels, const RoundBox& box, float reach, int margin) {
  const float softness = reach * 0.7f;
  for (int y = 0; y < pixels.height; ++y)
    for (int x = 0; x < pixels.width; ++x) {
      const float right = float(x - margin) + 0.5f - box.halfWidth, down = float(y - margin) + 0.5f - box.halfHeight;
      // The shadow lies 0.3 of its reach lower and fades out 0.7 beyond its own outline, so below
      // the box it ends just at the reach, within the margin.
      const float outside = box.DistanceTo(right, down - reach * 0.3f) / softness;
      const float part = std::clamp((1 - outside) / 2, 0.0f, 1.0f);
      Put(pixels, x, y, {0.11f, 0.04f, 0.09f, 0.5f * part * part * (3 - 2 * part)});
    }
}

}  // namespace

// DrawBox makes the picture larger by this on each side. 0 also tells it that there is no shadow
// to blend with.
int MarginOf(const BoxLook& look, float scale) { return look.shadow > 0 ? int(std::ceil(look.shadow * scale)) + 1 : 0; }

Pixels DrawBox(const BoxLook& look, int width, int height, float scale) {
  const int margin = MarginOf(look, scale);
  Pixels pixels(width + 2 * margin, height + 2 * margin);
  const float halfWidth = float(width) / 2, halfHeight = float(height) / 2;
  const RoundBox box{halfWidth, halfHeight, std::min({look.radius * scale, halfWidth, halfHeight})};
  if (margin) DrawShadow(pixels, box, look.shadow * scale, margin);

  const float border = look.border > 0 ? std::max(look.border * scale, 1.0f) : 0;
  // Beyond this many pixels from the sides, neither corners nor border nor smooth edges matter, so
  // an opaque row's colour is put there without measuring a distance.
  const int rim = int(std::max(box.radius, border)) + 2;
  for (int y = 0; y < height; ++y) {
    const Color row = Between(look.top, look.bottom, (float(y) + 0.5f) / float(height));
    const bool isRim = y < rim || y >= height - rim;
    for (int x = 0; x < width; ++x) {
      if (!isRim && x >= rim && x < width - rim && row.a == 1) {
        Put(pixels, x + margin, y + margin, row);
        continue;
      }
      const float distance = box.DistanceTo(float(x) + 0.5f - halfWidth, float(y) + 0.5f - halfHeight);
      // The part of the pixel that the box covers: 1 at a distance of -0.5, a half on the outline,
      // 0 at 0.5.
      const float inside = std::clamp(0.5f - distance, 0.0f, 1.0f);
      const float edge = border > 0 ? std::clamp(distance + border + 0.5f, 0.0f, 1.0f) : 0;
      Color color = edge > 0 ? Between(row, look.borderColor, edge) : row;
      // Put replaces a pixel, which would cut a hole in the shadow wherever the box isn't opaque.
      // Without a shadow there is nothing beneath, and the coverage goes into the alpha.
      if (margin && inside * color.a < 1) {
        pixels.Blend(x + margin, y + margin, color, inside);
      } else {
        color.a *= inside;
        Put(pixels, x + margin, y + margin, color);
      }
    }
  }
  return pixels;
}

}  // namespace Engine
