/*
 * Edits and resamples pictures held as RGBA bytes whose colours are not multiplied by alpha.
 * Because of that, blending and averaging must weight colours by opacity, or the hidden colour of
 * clear pixels would show. Resized first computes the shares of old pixels for each new column and
 * row, then lets WriteMean combine them for every new pixel. The remaining methods change the
 * picture in place.
 */
#include "engine/drawing/Pixels.h"

#include <algorithm>
#include <bit>
#include <cmath>
#include <cstring>
#include <numbers>
#include <span>

namespace Engine {

namespace {

// A pixel as one number, so that the compiler can turn a loop over a row into vector instructions.
using Packed = std::uint32_t;
// Only in this byte order does the alpha, the fourth byte, land in the top bits that Opacity
// masks.
static_assert(std::endian::native == std::endian::little);
constexpr Packed Opacity = 0xFF000000;

Packed Get(const std::uint8_t* row, int x) {
  Packed pixel = 0;
  std::memcpy(&pixel, row + std::ptrdiff_t(x) * 4, 4);
  return pixel;
}

// Gives a fully transparent pixel the colour of another one, unless that is black.
void SpreadColor(std::uint8_t* row, int x, Packed from) {
  const Packed pixel = Get(row, x), color = from & ~Opacity;
  // The colour arrives with alpha 0, so the pixel stays fully transparent. Black counts as no
  // colour, since untouched clear pixels are all zero.
  const Packed result = (pixel & Opacity) == 0 && color != 0 ? color : pixel;
  std::memcpy(row + std::ptrdiff_t(x) * 4, &result, 4);
}

}  // namespace

// The AND of a row keeps 255 in the alpha byte only if every pixel has it. The test waits for the
// end of the row to keep the inner loop free of branches. A picture without rows counts as opaque.
bool Pixels::IsOpaque() const {
  for (int y = 0; y < height; ++y) {
    const std::uint8_t* row = At(0, y);
    Packed all = Opacity;
    for (int x = 0; x < width; ++x) all &= Get(row, x);
    if (all != Opacity) return false;
  }
  return true;
}

PixelArea Pixels::OpaqueArea() const {
  // Starts inside out, so that the first hit sets all four sides: a lone pixel at (3, 2) gives {3,
  // 2, 4, 3}. Without a hit the area stays inverted or empty and becomes all zero below.
  PixelArea area{width, height, 0, 0};
  for (int y = 0; y < height; ++y)
    for (int x = 0; x < width; ++x)
      if (At(x, y)[3] >= 128)
        area = {std::min(area.left, x), std::min(area.top, y), std::max(area.right, x + 1), y + 1};
  return area.IsEmpty() ? PixelArea() : area;
}

void Pixels::Blend(int x, int y, Color color, float cover) {
  const float above = color.a * cover;
  // 0.002 is about half a step of a byte, so less would hardly be visible; the limit of 0.998
  // below mirrors it.
  if (above <= 0.002f) return;
  std::uint8_t* pixel = At(x, y);
  const auto byte = [](float channel) { return std::uint8_t(channel * 255 + 0.5f); };
  if (above >= 0.998f) {
    pixel[0] = byte(color.r);
    pixel[1] = byte(color.g);
    pixel[2] = byte(color.b);
    pixel[3] = 255;
    return;
  }
  // How much of the result is the new colour.
  float part = above;
  if (pixel[3] != 255) {
    // Over a clear pixel, a half opaque colour gives whole = 0.5 and part = 1, so nothing of the
    // hidden colour remains. Over a half opaque pixel it gives 0.75 and 2/3. The early return
    // above keeps whole from being zero.
    const float whole = above + float(pixel[3]) / 255 * (1 - above);
    part = above / whole;
    pixel[3] = byte(whole);
  }
  const auto mix = [&](std::uint8_t& old, float channel) {
    old = std::uint8_t(float(old) + (channel * 255 - float(old)) * part + 0.5f);
  };
  mix(pixel[0], color.r);
  mix(pixel[1], color.g);
  mix(pixel[2], color.b);
}

void Pixels::BlendRow(int left, int y, Color color, std::span<const float> covers) {
  const auto byte = [](float channel) { return std::uint8_t(channel * 255 + 0.5f); };
  const std::uint8_t solid[] = {byte(color.r), byte(color.g), byte(color.b), 255};
  // Covers beyond either side are skipped: with left = -2, column 0 takes covers[2]. The row
  // itself must exist.
  const int right = std::min(left + int(covers.size()), width);
  std::uint8_t* row = At(0, y);
  // Scenes cover most pixels several times, so the two common cases have short cuts.
  for (int x = std::max(left, 0); x < right; ++x) {
    const float cover = covers[size_t(x - left)];
    // In 1/256, so that a shift can replace the division. A part of 128 between 100 and 200 gives
    // (12800 + 25600 + 128) >> 8 = 150.
    const int part = int(color.a * cover * 256 + 0.5f);
    if (part == 0) continue;
    std::uint8_t* pixel = row + x * 4;
    if (part == 256)
      std::memcpy(pixel, solid, 4);
    else if (pixel[3] == 255)
      for (size_t i = 0; i < 3; ++i) pixel[i] = std::uint8_t((pixel[i] * (256 - part) + solid[i] * part + 128) >> 8);
    else
      Blend(x, y, color, cover);
  }
}

// Sideways a colour moves by one pixel, because each loop reads its neighbour before that one
// changes. Down and up it runs through all clear rows, because each row reads the one just filled.
// The upward pass comes last, so a clear pixel between two coloured ones in a column ends with the
// lower colour.
void Pixels::SpreadColors() {
  if (IsOpaque()) return;
  // Each loop reads a neighbour before changing it, or in another row.
  const int count = width;
  for (int y = 0; y < height; ++y) {
    std::uint8_t* row = At(0, y);
    for (int x = count - 1; x > 0; --x) SpreadColor(row, x, Get(row, x - 1));
    for (int x = 0; x < count - 1; ++x) SpreadColor(row, x, Get(row, x + 1));
  }
  const auto spreadRow = [&](int from, int to) {
    const std::uint8_t* source = At(0, from);
    std::uint8_t* row = At(0, to);
    for (int x = 0; x < count; ++x) SpreadColor(row, x, Get(source, x));
  };
  for (int y = 1; y < height; ++y) spreadRow(y - 1, y);
  for (int y = height - 2; y >= 0; --y) spreadRow(y + 1, y);
}

namespace {

// An old pixel, and its share of a new one along one axis.
struct Share {
  int index;
  float weight;
};

// A new pixel is at least as wide as an old one, so an enlarged picture is interpolated.
std::vector<std::vector<Share>> SharesOfNewPixels(int oldCount, int newCount) {
  // From 3 pixels to 6, step is 0.5 and reach 0.5. The second new pixel then spans 0.25 to 1.25
  // and takes 0.75 of old pixel 0 and 0.25 of old pixel 1.
  const float step = float(oldCount) / float(newCount), reach = std::max(step, 1.0f) / 2;
  std::vector<std::vector<Share>> shares(size_t(newCount), std::vector<Share>{});
  for (size_t i = 0; i < shares.size(); ++i) {
    const float middle = (float(i) + 0.5f) * step;
    // Cut off at the borders; dividing by the remaining length keeps the sum of the weights at 1.
    const float from = std::max(middle - reach, 0.0f), to = std::min(middle + reach, float(oldCount));
    for (int old = int(from); float(old) < to; ++old)
      shares[i].push_back({old, (std::min(float(old + 1), to) - std::max(float(old), from)) / (to - from)});
  }
  return shares;
}

void WriteMean(const Pixels& source, std::span<const Share> columns, std::span<const Share> rows, std::uint8_t* to) {
  float red = 0, green = 0, blue = 0, alpha = 0;
  for (const Share row : rows)
    for (const Share column : columns) {
      const std::uint8_t* from = source.At(column.index, row.index);
      // Weighted by alpha, so that clear pixels add no colour: opaque red 240 and clear black in
      // equal shares give red 240 with alpha 128.
      const float weight = row.weight * column.weight * from[3];
      red += weight * from[0], green += weight * from[1], blue += weight * from[2], alpha += weight;
    }
  // Nothing visible is covered, so the pixel keeps the zeros of the new picture, and the division
  // by alpha is avoided.
  if (alpha <= 0) return;
  for (const float channel : {red / alpha, green / alpha, blue / alpha, alpha}) *to++ = std::uint8_t(channel + 0.5f);
}

}  // namespace

Pixels Pixels::Resized(int newWidth, int newHeight) const {
  if (newWidth == width && newHeight == height) return *this;
  Pixels result(newWidth, newHeight);
  // Without source bytes the result is a clear picture; WriteMean would have nothing to read.
  if (rgba.empty()) return result;
  const auto columns = SharesOfNewPixels(width, newWidth), rows = SharesOfNewPixels(height, newHeight);
  for (int y = 0; y < newHeight; ++y)
    for (int x = 0; x < newWidth; ++x) WriteMean(*this, columns[size_t(x)], rows[size_t(y)], result.At(x, y));
  return result;
}

void Pixels::KeepRadialFill(float amount) {
  const float middleX = float(width) / 2, middleY = float(height) / 2, whole = 2 * std::numbers::pi_v<float>;
  for (int y = 0; y < height; ++y)
    for (int x = 0; x < width; ++x) {
      // With the arguments of atan2 in this order, the angle is 0 at the top and grows clockwise:
      // directly to the right is a quarter turn. Multiplied by the distance from the middle, the
      // angle left to the edge becomes a length in pixels.
      const float right = float(x) + 0.5f - middleX, up = middleY - float(y) - 0.5f;
      float turn = std::atan2(right, up);
      if (turn < 0) turn += whole;
      // The edge is as soft as one pixel is wide.
      const float inside = (amount * whole - turn) * std::hypot(right, up) + 0.5f;
      std::uint8_t* pixel = At(x, y);
      // A full circle is treated apart, since its end would otherwise slightly fade the pixels
      // just left of the top.
      pixel[3] = std::uint8_t(float(pixel[3]) * (amount >= 1 ? 1 : std::clamp(inside, 0.0f, 1.0f)));
    }
}

void Pixels::Desaturate(float amount) {
  for (std::size_t i = 0; i < rgba.size(); i += 4) {
    // The weights add up to 1, so grey stays as it is. Pure red has a light of 76.5; with amount
    // 0.5 its channels become 166, 38 and 38. An amount within 0 to 1 keeps the results within a
    // byte.
    const float light = 0.3f * float(rgba[i]) + 0.59f * float(rgba[i + 1]) + 0.11f * float(rgba[i + 2]);
    for (std::size_t channel = i; channel < i + 3; ++channel)
      rgba[channel] = std::uint8_t(std::lround(float(rgba[channel]) + (light - float(rgba[channel])) * amount));
  }
}

}  // namespace Engine
