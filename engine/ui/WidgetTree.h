#pragma once

#include "engine/ui/Widget.h"

namespace Engine {

// Draws all open scenes, the topmost last, and what has an order of its own over them.
void DrawScenes(Canvas& canvas);

// The topmost widget at a point of the screen that catches taps, or nothing.
Widget* TopmostAt(Vector2 point);

}  // namespace Engine
