/*
 * Carries points through the scale, rotation and offset of an object and its ancestors, and back
 * again. Each Turn is built on the spot from the object's current values, together with the place
 * its widget last had. ToScreen applies them from the object outwards, and FromScreen undoes them
 * from the root inwards.
 */
#include "engine/ui/Turn.h"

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

// An object without a widget turns about the middle of what holds it.
Vector2 PivotOf(const Object& object) {
  if (const Widget* widget = object.GetWidget()) {
    const Rect& place = widget->LastPlace();
    // Pivot is a fraction of the place: 0.5 in a width of 200 that starts at 100 gives 200.
    return {place.x + place.width * widget->Pivot.x, place.y + place.height * widget->Pivot.y};
  }
  const Vector2 offset{object.Position.x, object.Position.y};
  return object.Parent() ? PivotOf(*object.Parent()) + offset : System<Display>().Size * 0.5f + offset;
}

}  // namespace

Turn::Turn(const Object& object)
    : Scale{object.Scale.x * object.Motion.Scale.x, object.Scale.y * object.Motion.Scale.y},
      Rotation(object.Rotation + object.Motion.Rotation),
      Offset(object.Motion.Offset) {
  // Undo and Apply return before they read About when IsNone holds, so the climb to find it is
  // skipped.
  if (!IsNone()) About = PivotOf(object);
}

Vector2 Turn::Apply(Vector2 point) const {
  if (IsNone()) return point + Offset;
  const Vector2 arm = point - About;
  // Scaling comes before rotating, so Scale works along the object's own axes and not the
  // screen's.
  return About + Rotated({arm.x * Scale.x, arm.y * Scale.y}, Rotation) + Offset;
}

Vector2 Turn::Undo(Vector2 point) const {
  if (IsNone()) return point - Offset;
  // The offset was added last, so it is taken off first; only then is the arm measured from the
  // same point as in Apply.
  const Vector2 arm = Rotated(point - Offset - About, -Rotation);
  // What is scaled to nothing is nowhere.
  return {About.x + (Scale.x != 0 ? arm.x / Scale.x : 1e9f), About.y + (Scale.y != 0 ? arm.y / Scale.y : 1e9f)};
}

Vector2 FromScreen(const Object& inside, Vector2 point) {
  // The recursion reaches the root before anything is undone, so each object receives a point
  // already in its parent's coordinates.
  if (inside.Parent()) point = FromScreen(*inside.Parent(), point);
  return Turn(inside).Undo(point);
}

Vector2 ToScreen(const Object& inside, Vector2 point) {
  for (const Object* object = &inside; object; object = object->Parent()) point = Turn(*object).Apply(point);
  return point;
}

}  // namespace Engine
