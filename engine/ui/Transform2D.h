#pragma once

#include "engine/ui/Widget.h"

namespace Engine {

// How an object's scale, rotation and motion move the points of its rectangle and of all that is below it.
struct Transform2D {
  explicit Transform2D(const Object& object);

  bool IsIdentity() const { return Scale == Vector2{1, 1} && Rotation == 0; }
  Vector2 Apply(Vector2 point) const;
  Vector2 ApplyInverse(Vector2 point) const;

  Vector2 Pivot;  // the pivot
  Vector2 Scale;
  float Rotation;  // degrees
  Vector2 Offset;
};

// From where something is seen on the screen to where it stands among what is inside the object, and back.
Vector2 FromScreen(const Object& inside, Vector2 point);
Vector2 ToScreen(const Object& inside, Vector2 point);

}  // namespace Engine
