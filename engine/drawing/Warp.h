#pragma once

#include <array>

#include "engine/drawing/Pixels.h"

namespace Engine {

// Lays a picture on a convex quadrilateral, in perspective and with smooth edges. The corners are those of the
// picture's lower left, lower right, upper right and upper left, in pixels of the result. The rest stays transparent.
// Fine patterns flicker if the source is more than twice as large as the quadrilateral.
Pixels Warp(const Pixels& source, const std::array<Vector2, 4>& corners, int width, int height);

}  // namespace Engine
