#pragma once

#include "engine/drawing/Canvas.h"
#include "engine/drawing/Pixels.h"

namespace Engine {

// How far a box with this style reaches beyond its bounds, in pixels.
int MarginOf(const BoxStyle& style, float scale);

// Rasterizes a box of this size in pixels, with its margin around it; `scale` is pixels per logical unit.
Pixels DrawBox(const BoxStyle& style, int width, int height, float scale);

}  // namespace Engine
