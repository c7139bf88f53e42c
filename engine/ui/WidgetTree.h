#pragma once

#include <compare>

#include "engine/ui/Widget.h"

namespace Engine {

// How high an object lies: its scene's layer, or the one that it was lifted to, and its order within that layer. Among
// objects of the same depth, the one whose scene opened last is on top. A popup covers all of an earlier one.
struct DrawDepth {
  Layer layer = Layer::Screen;
  int popup = 0;  // the opening of its scene, in the layers that hold popups
  int order = 0;

  auto operator<=>(const DrawDepth&) const = default;
};

DrawDepth DepthOf(const Object& object);

// Whether the object is active and not fully transparent. Its ancestors may still hide it.
bool IsShown(const Object& object);

// Draws all open scenes, from bottom to top.
void DrawScenes(Canvas& canvas);

// The widget that a tap at this point of the screen would reach, or null.
Widget* TopmostAt(Vector2 point);

}  // namespace Engine
