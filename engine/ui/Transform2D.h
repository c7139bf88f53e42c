#pragma once

#include <algorithm>
#include <concepts>

#include "engine/ui/Widget.h"

namespace Engine {

// The transform that an object's scale, rotation and motion apply to its widget and all its descendants.
struct Transform2D {
  explicit Transform2D(const Object& object);
  Transform2D(Vector2 pivot = {}, Vector2 scale = {1, 1}, float rotation = 0)
      : Pivot(pivot), Scale(scale), Rotation(rotation) {}

  bool IsIdentity() const { return Scale == Vector2{1, 1} && Rotation == 0; }
  Vector2 Apply(Vector2 point) const;
  Vector2 ApplyInverse(Vector2 point) const;

  Vector2 Pivot;
  Vector2 Scale;
  float Rotation;  // degrees
  Vector2 Offset;
};

// Convert between points on the screen and untransformed points inside the object, as of the last layout.
Vector2 FromScreen(const Object& inside, Vector2 point);
Vector2 ToScreen(const Object& inside, Vector2 point);

// The smallest upright rectangle around four points.
inline Rect BoxAround(const std::array<Vector2, 4>& points) {
  const auto& [a, b, c, d] = points;
  const auto [left, right] = std::minmax({a.x, b.x, c.x, d.x});
  const auto [bottom, top] = std::minmax({a.y, b.y, c.y, d.y});
  return {left, bottom, right - left, top - bottom};
}

// The smallest upright rectangle around the corners of `bounds`, after `transform` has moved them.
Rect BoxAround(const Rect& bounds, std::invocable<Vector2> auto transform) {
  return BoxAround({transform({bounds.x, bounds.y}), transform({bounds.Right(), bounds.y}),
                    transform({bounds.x, bounds.Top()}), transform({bounds.Right(), bounds.Top()})});
}

}  // namespace Engine
