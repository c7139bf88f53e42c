#pragma once

namespace Engine {

// x points to the right and y points up. The channels of a colour range from 0 to 1; `a` is its opacity.
struct Vector2 {
  float x = 0, y = 0;

  friend Vector2 operator+(Vector2 a, Vector2 b) { return {a.x + b.x, a.y + b.y}; }
  friend Vector2 operator-(Vector2 a, Vector2 b) { return {a.x - b.x, a.y - b.y}; }
  friend Vector2 operator*(Vector2 a, float factor) { return {a.x * factor, a.y * factor}; }
  friend bool operator==(Vector2 a, Vector2 b) = default;
};

struct Vector3 {
  float x = 0, y = 0, z = 0;

  friend Vector3 operator+(Vector3 a, Vector3 b) { return {a.x + b.x, a.y + b.y, a.z + b.z}; }
  friend Vector3 operator-(Vector3 a, Vector3 b) { return {a.x - b.x, a.y - b.y, a.z - b.z}; }
  friend Vector3 operator*(Vector3 a, float factor) { return {a.x * factor, a.y * factor, a.z * factor}; }
  friend bool operator==(Vector3 a, Vector3 b) = default;
};

struct Color {
  float r = 1, g = 1, b = 1, a = 1;

  friend bool operator==(const Color& a, const Color& b) = default;
};

}  // namespace Engine
