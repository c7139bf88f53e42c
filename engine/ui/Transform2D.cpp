/*
 * Maps points between an object's untransformed layout and the screen. A Transform2D combines the
 * object's own scale and rotation with those of its Motion, and the free functions chain one per
 * ancestor. Pivots come from the bounds of the last layout, so the results are only as current as
 * that layout.
 */
#include "engine/ui/Transform2D.h"

#include <cmath>
#include <numbers>

#include "engine/core/Runtime.h"

namespace Engine {

namespace {

Vector2 Rotated(Vector2 point, float degrees) {
  if (degrees == 0) return point;
  const float angle = degrees * std::numbers::pi_v<float> / 180;
  const float sine = std::sin(angle), cosine = std::cos(angle);
  return {point.x * cosine - point.y * sine, point.x * sine + point.y * cosine};
}

// An object without a widget uses its parent's pivot, moved by its own Position.
Vector2 PivotOf(const Object& object) {
  if (const Widget* widget = object.GetWidget()) {
    const Rect& bounds = widget->LastBounds();
    return {bounds.x + bounds.width * widget->Pivot.x, bounds.y + bounds.height * widget->Pivot.y};
  }
  const Vector2 offset{object.Position.x, object.Position.y};
  // A root without a widget starts from the middle of the display: with a size of 1000 by 600 and
  // a Position of (20, 0), the pivot is (520, 300).
  return object.Parent() ? PivotOf(*object.Parent()) + offset : System<Display>().Size * 0.5f + offset;
}

}  // namespace

Transform2D::Transform2D(const Object& object)
    : Scale{object.Scale.x * object.Motion.Scale.x, object.Scale.y * object.Motion.Scale.y},
      Rotation(object.Rotation + object.Motion.Rotation),
      Offset(object.Motion.Offset) {
  // Finding the pivot can climb through the ancestors, and an identity never uses it.
  if (!IsIdentity()) Pivot = PivotOf(object);
}

Vector2 Transform2D::Apply(Vector2 point) const {
  if (IsIdentity()) return point + Offset;
  const Vector2 arm = point - Pivot;
  return Pivot + Rotated({arm.x * Scale.x, arm.y * Scale.y}, Rotation) + Offset;
}

Vector2 Transform2D::ApplyInverse(Vector2 point) const {
  if (IsIdentity()) return point - Offset;
  // Undoes the steps of Apply in reverse: offset, rotation, then scale. With a pivot at x = 100
  // and a scale of 2, Apply moves 110 to 120, and this brings it back.
  const Vector2 arm = Rotated(point - Offset - Pivot, -Rotation);
  // A scale of 0 has no inverse: return a point that hits nothing.
  return {Pivot.x + (Scale.x != 0 ? arm.x / Scale.x : 1e9f), Pivot.y + (Scale.y != 0 ? arm.y / Scale.y : 1e9f)};
}

Vector2 FromScreen(const Object& inside, Vector2 point) {
  // The outermost transform was applied last, so it must be undone first.
  if (inside.Parent()) point = FromScreen(*inside.Parent(), point);
  return Transform2D(inside).ApplyInverse(point);
}

Vector2 ToScreen(const Object& inside, Vector2 point) {
  for (const Object* object = &inside; object; object = object->Parent()) point = Transform2D(*object).Apply(point);
  return point;
}

}  // namespace Engine
