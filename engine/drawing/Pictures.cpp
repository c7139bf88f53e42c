/*
 * Finds where a picture appears within a rectangle and how opaque it is there, and turns it into
 * pixels of a given size. A picture with bytes of its own is read directly; any other is looked up
 * by its key in the Drawings system. OpacityAt lays a grid over the result of PictureBounds, turns
 * the point and its slack into an area of that grid, and takes the highest alpha found there.
 */
#include "engine/drawing/Pictures.h"

#include <algorithm>
#include <cmath>

#include "engine/core/Runtime.h"
#include "engine/drawing/Drawings.h"

namespace Engine {
namespace {

// The size must match exactly, because OpacityIn indexes the bytes by width and height without a
// check of its own.
bool HasPixels(const Picture& picture) {
  return !picture.Rgba.empty() && picture.Rgba.size() == size_t(picture.Width) * size_t(picture.Height) * 4;
}

// The pixels in which a picture is examined, laid over the rectangle in which it is shown.
struct Grid {
  Grid(const Rect& bounds, const PictureStyle& style) : shown(PictureBounds(bounds, style)) {
    // The grid stays empty here, so OpacityAt returns before Around can divide by a zero width or
    // height.
    if (!style.picture || shown.IsEmpty()) return;
    // A drawn picture has no size of its own: it adapts to the rectangle.
    const float pixelsPerUnit = 256 / std::max(shown.width, shown.height);
    const bool hasPixels = HasPixels(*style.picture);
    columns = hasPixels ? style.picture->Width : int(std::lround(shown.width * pixelsPerUnit));
    rows = hasPixels ? style.picture->Height : int(std::lround(shown.height * pixelsPerUnit));
  }

  bool IsEmpty() const { return columns == 0 || rows == 0; }

  // Rows count downwards while y grows upwards, hence Top() minus y. With 2 columns over x = 300
  // to 500, x = 420 and slack 10 give 1.1 and 1.3, so only column 1; slack 30 starts at 0.9 and
  // adds column 0.
  PixelArea Around(Vector2 point, float slack) const {
    const auto index = [](float fraction, int count, int offset) {
      // Clamped while still a float, since a far point would not fit an int. Beyond an edge both
      // ends meet, which leaves the area empty.
      return int(std::clamp(std::floor(fraction * float(count)) + float(offset), 0.0f, float(count)));
    };
    return {.left = index((point.x - slack - shown.x) / shown.width, columns, 0),
            .top = index((shown.Top() - point.y - slack) / shown.height, rows, 0),
            .right = index((point.x + slack - shown.x) / shown.width, columns, 1),
            .bottom = index((shown.Top() - point.y + slack) / shown.height, rows, 1)};
  }

  Rect shown;
  int columns = 0, rows = 0;
};

float OpacityIn(const Picture& picture, const PixelArea& area) {
  std::uint8_t highest = 0;
  for (int y = area.top; y < area.bottom; ++y)
    for (int x = area.left; x < area.right; ++x)
      highest = std::max(highest, picture.Rgba[size_t(y * picture.Width + x) * 4 + 3]);
  return float(highest) / 255;
}

}  // namespace

Rect PictureBounds(const Rect& bounds, const PictureStyle& style) {
  if (!style.picture || !style.keepsAspect || style.picture->Width <= 0 || style.picture->Height <= 0) return bounds;
  const Vector2 own{float(style.picture->Width), float(style.picture->Height)};
  // The tighter axis decides: 2 x 2 pixels in 600 x 200 are scaled by min(300, 100), so they
  // become 200 x 200 with 200 free on either side.
  const Vector2 size = own * std::min(bounds.width / own.x, bounds.height / own.y);
  return {bounds.x + (bounds.width - size.x) / 2, bounds.y + (bounds.height - size.y) / 2, size.x, size.y};
}

float OpacityAt(const Rect& bounds, const PictureStyle& style, Vector2 point, float slack) {
  const Grid grid(bounds, style);
  const PixelArea area = grid.IsEmpty() ? PixelArea() : grid.Around(point, slack);
  // This also covers a missing picture, which the lines below would dereference.
  if (area.IsEmpty()) return 0;
  if (HasPixels(*style.picture)) return OpacityIn(*style.picture, area);
  return System<Drawings>().OpacityIn(style.picture->Key, grid.columns, grid.rows, area);
}

Pixels Rasterize(const Picture& picture, int width, int height) {
  if (!HasPixels(picture)) return System<Drawings>().Draw(picture.Key, width, height);
  Pixels own;
  own.width = picture.Width;
  own.height = picture.Height;
  own.rgba = picture.Rgba;
  return own.Resized(width, height);
}

}  // namespace Engine
