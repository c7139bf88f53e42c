/*
 * Paints pictures and plain colours onto a raster whose 32-bit pixels hold colours already
 * multiplied by alpha. The constructor from Pixels makes that conversion, and all blending relies
 * on it. Paint copies or blends rows directly when a picture keeps its size and direction;
 * otherwise it walks backwards from target pixels to picture positions, samples a row into a
 * buffer and blends that. CopyTo and FadeBack work as a pair: one saves an area, the other mixes
 * it back in after painting. Every operation is clipped to the raster.
 */
#include "engine/drawing/Raster.h"

#include <algorithm>
#include <cmath>
#include <cstring>
#include <numbers>

namespace Engine {
namespace {

using Argb = std::uint32_t;

// Two pixels, channel by channel. The compiler turns arithmetic on these into vector instructions.
using Bytes = std::uint8_t __attribute__((vector_size(8)));
using Words = std::uint16_t __attribute__((vector_size(16)));

// Widens the channels to 16 bits, so that a product of 255 and a factor of up to 256 still fits.
// In memory each pixel is blue, green, red, alpha.
Words Load(const Argb* pixels) {
  Bytes bytes;
  std::memcpy(&bytes, pixels, sizeof bytes);
  return __builtin_convertvector(bytes, Words);
}

// Keeps only the low byte of each channel, so the values must already be at most 255.
void Store(Argb* pixels, Words channels) {
  const Bytes bytes = __builtin_convertvector(channels, Bytes);
  std::memcpy(pixels, &bytes, sizeof bytes);
}

// A factor of 255 becomes 256, so that a multiplication and a shift by 8 keep the value.
constexpr unsigned Factor(unsigned byte) { return byte + (byte >> 7); }

Words Over(Words front, Words back) {
  // Copies the alpha of each pixel, in lanes 3 and 7, to all its channels. Half opaque white (128)
  // over white leaves a factor of 127 for the back: (255 * 127 + 128) >> 8 = 127, and 128 + 127 =
  // 255. The sum fits a byte only because no front channel exceeds its alpha.
  const Words opacity = __builtin_shufflevector(front, front, 3, 3, 3, 3, 7, 7, 7, 7);
  return front + ((back * (256 - opacity - (opacity >> 7)) + 128) >> 8);  // rounded, so that white over white is white
}

// The tint comes with plain colours, so each is multiplied by the opacity to keep results
// premultiplied. The tint {255, 128, 0, 128} gives red 129, green 65, blue 0 and alpha 129. The
// lanes follow the order in which Load finds the channels.
Words ToFactors(Raster::Tint tint) {
  const unsigned opacity = Factor(tint[3]);
  const auto of = [&](std::uint8_t color) { return std::uint16_t(Factor(color) * opacity >> 8); };
  const std::uint16_t red = of(tint[0]), green = of(tint[1]), blue = of(tint[2]), alpha = std::uint16_t(opacity);
  return Words{blue, green, red, alpha, blue, green, red, alpha};
}

// Calls work(to, from) for each two pixels, with a copy of the last one if their number is odd.
template <class Work>
void ForPairs(Argb* to, const Argb* from, int count, Work work) {
  int i = 0;
  for (; i + 2 <= count; i += 2) work(to + i, from + i);
  if (i == count) return;
  // The odd pixel is worked on in a local pair, so nothing beyond the row is read or written.
  Argb last[2] = {to[i], 0};
  const Argb source[2] = {from[i], 0};
  work(last, source);
  to[i] = last[0];
}

void BlendRow(Argb* to, const Argb* from, int count) {
  ForPairs(to, from, count, [](Argb* back, const Argb* front) {
    std::uint64_t both = 0;
    std::memcpy(&both, front, sizeof both);
    // A clear premultiplied pixel is zero in all its bits, so two of them can be skipped with one
    // test.
    if (both) Store(back, Over(Load(front), Load(back)));
  });
}

void BlendRow(Argb* to, const Argb* from, int count, Words factors) {
  ForPairs(to, from, count, [=](Argb* back, const Argb* front) {
    std::uint64_t both = 0;
    std::memcpy(&both, front, sizeof both);
    // The tint scales colour and alpha alike before the blend, so Over sees the reduced opacity.
    if (both) Store(back, Over((Load(front) * factors) >> 8, Load(back)));
  });
}

// Areas that don't meet give a right or bottom before the left or top, which IsEmpty recognises.
PixelArea Intersection(const PixelArea& one, const PixelArea& other) {
  return {std::max(one.left, other.left), std::max(one.top, other.top), std::min(one.right, other.right),
          std::min(one.bottom, other.bottom)};
}

// Includes alpha: white with less opacity still needs its factors.
bool IsWhite(Raster::Tint tint) {
  return std::ranges::all_of(tint, [](std::uint8_t channel) { return channel == 255; });
}

// A position along one axis of a picture, and its change from pixel to pixel.
struct Slope {
  double start = 0, step = 0;

  // Narrows the pixels from first to last to those at which the position is within the length.
  void Clip(int& first, int& last, double length) const {
    // Along this axis the position practically stands still, so either all pixels are within the
    // length or none is.
    if (std::abs(step) < 1e-9) {
      if (start < 0 || start >= length) last = first;
      return;
    }
    // Solves for the pixels at which the position is 0 and length. With start -1, step 0.5 and
    // length 2 these are 2 and 6, so pixels 2 to 5 remain. A negative step swaps the two, hence
    // min and max.
    const double from = -start / step, to = (length - start) / step;
    // Clamped as a double, because a tiny step gives numbers too large for an int. The old range
    // is never widened, so two calls in a row leave what both axes allow.
    first = int(std::clamp(std::ceil(std::min(from, to)), double(first), double(last)));
    last = int(std::clamp(std::ceil(std::max(from, to)), double(first), double(last)));
  }
};

// By the fraction of the way from a pixel to the next, in 1/256: the weights of the two.
const std::array<Words, 256> Weights = [] {
  std::array<Words, 256> weights;
  for (std::uint16_t next = 0; next < 256; ++next) {
    const auto own = std::uint16_t(256 - next);
    // The first four lanes weight the left pixel, the others the right one. Each pair adds up to
    // 256, as 192 and 64 do for entry 64.
    weights[next] = {own, own, own, own, next, next, next, next};
  }
  return weights;
}();

// Blends four neighbours. Positions are in 1/65536 of a pixel, from the middle of the part's first pixel.
class Sampler {
 public:
  Sampler(const Raster& itsPicture, const PixelArea& itsPart) : picture(itsPicture), part(itsPart) {}

  void Row(Argb* to, int count, std::int64_t u, std::int64_t v, std::int64_t du, std::int64_t dv) const {
    // One less than the size, because Mix also reads the next column and row. A part that is one
    // pixel wide or high therefore goes through AtEdge throughout.
    const auto lastColumn = unsigned(part.Width() - 1), lastRow = unsigned(part.Height() - 1);
    for (int i = 0; i < count; ++i, u += du, v += dv) {
      // The position 98304 is 1.5 pixels: x = 1 and a fraction of 128. A position before the first
      // middle gives -1, which becomes huge as unsigned and so fails the test for inside.
      const int x = int(u >> 16), y = int(v >> 16);
      const bool isInside = unsigned(x) < lastColumn && unsigned(y) < lastRow;
      if (!isInside) {
        to[i] = AtEdge(x, y, unsigned(u >> 8) & 255, unsigned(v >> 8) & 255);
        continue;
      }
      const Argb* upper = picture.Row(part.top + y) + part.left + x;
      // The row below is a whole picture width further on, not a part width.
      to[i] = Mix(upper, upper + picture.Width(), unsigned(u >> 8) & 255, unsigned(v >> 8) & 255);
    }
  }

 private:
  // Of two pixels above and two below.
  static Argb Mix(const Argb* upper, const Argb* lower, unsigned across, unsigned down) {
    std::uint64_t above = 0, below = 0;
    std::memcpy(&above, upper, sizeof above);
    std::memcpy(&below, lower, sizeof below);
    if (!(above | below)) return 0;
    // Blends downwards for both columns at once. The two factors add up to 256, so the sum fits 16
    // bits.
    const Words column = (Load(upper) * std::uint16_t(256 - down) + Load(lower) * std::uint16_t(down)) >> 8;
    const Words weighted = column * Weights[across];
    Argb both[2];
    // Adding the swapped halves brings left and right together: 100 and 200 with a fraction of 64
    // give (19200 + 12800) >> 8 = 125. Both halves then hold the same pixel.
    Store(both, (weighted + __builtin_shufflevector(weighted, weighted, 4, 5, 6, 7, 0, 1, 2, 3)) >> 8);
    return both[0];
  }

  // Beyond the edge, its pixels go on.
  Argb AtEdge(int x, int y, unsigned across, unsigned down) const {
    // Clamped to the part and not to the picture, so that pixels next to the part never bleed in.
    const auto at = [this](int column, int row) {
      return picture.Row(part.top +
                         std::clamp(row, 0, part.Height() - 1))[part.left + std::clamp(column, 0, part.Width() - 1)];
    };
    const Argb upper[2] = {at(x, y), at(x + 1, y)}, lower[2] = {at(x, y + 1), at(x + 1, y + 1)};
    return Mix(upper, lower, across, down);
  }

  const Raster& picture;
  PixelArea part;
};

}  // namespace

Raster::Raster(int itsWidth, int itsHeight)
    : width(itsWidth), height(itsHeight), pixels(std::size_t(itsWidth) * std::size_t(itsHeight)) {}

Raster::Raster(const Pixels& source) : Raster(source.width, source.height) {
  const std::uint8_t* from = source.rgba.data();
  Argb* to = pixels.data();
  for (size_t i = 0, count = pixels.size(); i < count; ++i) {
    Argb abgr = 0;
    std::memcpy(&abgr, from + i * 4, 4);
    const unsigned factor = Factor(abgr >> 24);
    // Red and blue are multiplied together: the empty byte above each takes the product, so they
    // don't mix. Red 200 with alpha 128 becomes 200 * 129 >> 8 = 100.
    const unsigned redAndBlue = (abgr & 0xFF00FF) * factor >> 8, green = (abgr & 0xFF00) * factor >> 8;
    // Red and blue change places on the way from RGBA bytes to this format.
    to[i] = (abgr & 0xFF000000) | (redAndBlue & 0xFF) << 16 | (green & 0xFF00) | (redAndBlue >> 16 & 0xFF);
  }
}

void Raster::Fill(PixelArea area, Tint color) {
  area = Intersection(area, Area());
  if (area.IsEmpty()) return;
  const Words factors = ToFactors(color);
  const Argb white[2] = {0xFFFFFFFF, 0xFFFFFFFF};
  // White times the factors is the tint itself as a premultiplied pixel.
  const Words plain = (Load(white) * factors) >> 8;
  Argb filled[2];
  Store(filled, plain);
  for (int y = area.top; y < area.bottom; ++y) {
    Argb* row = Line(y) + area.left;
    // An opaque colour hides what was there, so the row is overwritten without blending.
    if (color[3] == 255)
      std::fill_n(row, area.Width(), filled[0]);
    else
      ForPairs(row, row, area.Width(), [&](Argb* back, const Argb*) { Store(back, Over(plain, Load(back))); });
  }
}

void Raster::Paint(const Raster& picture, const Place& place) {
  if (place.width <= 0 || place.height <= 0 || place.part.IsEmpty()) return;
  // Only an exact match of the sizes counts. The position may have a fraction; it is rounded to
  // whole pixels, so the picture stays sharp.
  const bool isUnscaled = place.angle == 0 && !place.isMirrored && place.width == float(place.part.Width()) &&
                          place.height == float(place.part.Height());
  if (!isUnscaled) return PaintTransformed(picture, place);
  const int left = int(std::lround(place.x)), top = int(std::lround(place.y));
  const PixelArea all{left, top, left + place.part.Width(), top + place.part.Height()};
  PaintUnscaled(picture, place, Intersection(all, Intersection(place.mask, Area())));
}

void Raster::PaintUnscaled(const Raster& picture, const Place& place, PixelArea area) {
  if (area.IsEmpty()) return;
  const bool isPlain = IsWhite(place.tint);
  const Words factors = ToFactors(place.tint);
  // Added to a target position, these give the one in the picture: with x = 10 and part.left = 4,
  // right is -6 and column 10 reads column 4. The rounding must be the same as in Paint, or the
  // reads would leave the part.
  const int right = place.part.left - int(std::lround(place.x)), down = place.part.top - int(std::lround(place.y));
  for (int y = area.top; y < area.bottom; ++y) {
    const Argb* from = picture.Row(y + down) + area.left + right;
    Argb* to = Line(y) + area.left;
    // The tint is tested before isOpaque, since a tint can make even an opaque picture
    // translucent.
    if (!isPlain)
      BlendRow(to, from, area.Width(), factors);
    else if (place.isOpaque)
      std::copy_n(from, area.Width(), to);
    else
      BlendRow(to, from, area.Width());
  }
}

void Raster::PaintTransformed(const Raster& picture, const Place& place) {
  const double angle = place.angle * std::numbers::pi / 180, cosine = std::cos(angle), sine = std::sin(angle);
  const double middleX = place.x + place.width / 2, middleY = place.y + place.height / 2;
  // Half the size of the upright box around the turned place: 100 x 40 turned by 90 degrees needs
  // 20 and 50.
  const double halfWidth = (std::abs(place.width * cosine) + std::abs(place.height * sine)) / 2;
  const double halfHeight = (std::abs(place.width * sine) + std::abs(place.height * cosine)) / 2;
  const PixelArea around{int(std::floor(middleX - halfWidth)), int(std::floor(middleY - halfHeight)),
                         int(std::ceil(middleX + halfWidth)), int(std::ceil(middleY + halfHeight))};
  const PixelArea area = Intersection(around, Intersection(place.mask, Area()));
  if (area.IsEmpty()) return;

  const int partWidth = place.part.Width(), partHeight = place.part.Height();
  const double perX = partWidth / double(place.width);
  // The negative factor mirrors the picture top to bottom around its middle, since positions are
  // measured from there.
  const double perY = partHeight / double(place.height) * (place.isMirrored ? -1 : 1);
  const Sampler sampler(picture, place.part);
  const bool isPlain = IsWhite(place.tint);
  const Words factors = ToFactors(place.tint);
  // A row is clipped to the raster, so its width is enough for any of them.
  sampled.resize(std::size_t(width));
  for (int y = area.top; y < area.bottom; ++y) {
    // From the middle of the place to the middle of the row's first pixel, turned back.
    const double x = area.left + 0.5 - middleX, down = y + 0.5 - middleY;
    // Turning the target offset back means that a positive angle turns the picture clockwise. Half
    // the part is added because positions count from its corner, not from its middle.
    const Slope u{(x * cosine + down * sine) * perX + partWidth / 2.0, cosine * perX};
    const Slope v{(down * cosine - x * sine) * perY + partHeight / 2.0, -sine * perY};
    int first = 0, last = area.Width();
    u.Clip(first, last, partWidth);
    v.Clip(first, last, partHeight);
    if (first >= last) continue;
    const auto fixed = [](double position) { return std::int64_t(std::floor(position * 65536)); };
    // The sampler counts from the middle of the first pixel, so position 0.5 must become 0.
    sampler.Row(sampled.data(), last - first, fixed(u.start + u.step * first - 0.5),
                fixed(v.start + v.step * first - 0.5), fixed(u.step), fixed(v.step));
    Argb* to = Line(y) + area.left + first;
    if (isPlain)
      BlendRow(to, sampled.data(), last - first);
    else
      BlendRow(to, sampled.data(), last - first, factors);
  }
}

void Raster::CopyTo(Raster& copy, PixelArea area) const {
  area = Intersection(area, Area());
  copy.width = std::max(area.Width(), 0);
  copy.height = std::max(area.Height(), 0);
  // The size is set first, as the copying below relies on it. An area outside the raster leaves an
  // empty copy.
  copy.pixels.resize(std::size_t(copy.width) * std::size_t(copy.height));
  for (int y = 0; y < copy.height; ++y) std::copy_n(Row(area.top + y) + area.left, copy.width, copy.Line(y));
}

// Row 0 of `before` belongs to the top of the clipped area, so it must come from CopyTo with the
// same area. An opacity of 255 keeps what was painted since, 0 brings the old pixels back, and 128
// mixes them 129 to 127.
void Raster::FadeBack(const Raster& before, PixelArea area, std::uint8_t opacity) {
  area = Intersection(area, Area());
  const auto shown = std::uint16_t(Factor(opacity)), rest = std::uint16_t(256 - shown);
  for (int y = 0; y < area.Height(); ++y)
    ForPairs(Line(area.top + y) + area.left, before.Row(y), area.Width(),
             [=](Argb* now, const Argb* old) { Store(now, (Load(now) * shown + Load(old) * rest) >> 8); });
}

}  // namespace Engine
