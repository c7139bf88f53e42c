#pragma once

#include "engine/drawing/Canvas.h"
#include "engine/drawing/Pixels.h"

// Where a picture is, and where it is opaque, when Canvas::DrawPicture is called with the same bounds and style. These
// functions need no screen, and work alike for pictures from files and for drawn ones. They ignore tint and fill.
//
//   bool isTouched = OpacityAt(image.Bounds(), image.Style, point, 20) > 0.5f;

namespace Engine {

// The rectangle that the picture fills: `bounds`, or the middle of it when the style keeps the aspect ratio.
Rect PictureBounds(const Rect& bounds, const PictureStyle& style);

// The highest opacity, 0 to 1, at the point or up to `slack` from it along each axis.
float OpacityAt(const Rect& bounds, const PictureStyle& style, Vector2 point, float slack = 0);

// The picture's pixels at this size. One with its own pixels is stretched; a drawn one is centred.
Pixels Rasterize(const Picture& picture, int width, int height);

}  // namespace Engine
