#pragma once

#include <expected>
#include <map>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Vector.h"
#include "engine/drawing/Pixels.h"

namespace Engine {

class Coverage;

using NamedColors = std::map<std::string, Color, std::less<>>;

struct Paint {
  std::string color;
  bool flat = false;  // without outline, light and shade
  float opacity = 1;
  float lightness = 0;  // -1 to 1
};

// An outline in a drawing's units: 100 x 100, y downwards.
struct Shape {
  std::vector<Vector2> points;
  float line = 0;  // above 0, the points are a line of this width
  bool everywhere = false;
};

// Builds one of the shapes of assets/Drawings/README.md, or says what is wrong with its name or its numbers.
std::expected<Shape, std::string> MakeShape(std::string_view name, std::span<const float> numbers);

// Fills shapes in the style that all drawn pictures share: a warm outline, light from above, shade below.
struct Brush {
  static constexpr float inkWidth = 2.6f;  // of outlines

  Pixels& pixels;
  Vector2 corner;  // where the drawing's upper left corner lies, in pixels
  float scale;     // pixels per unit
  NamedColors colors;
  std::string_view name;  // the last part of the key
  int depth = 0;          // of nested drawings

  Vector2 ToPixels(Vector2 point) const { return corner + point * scale; }
  Color ColorOf(const Paint& paint) const;
  void Fill(const Shape& shape, const Paint& paint) const;

 private:
  // A shape in pixel coordinates, and its bounding box with the outline.
  struct PixelShape {
    std::vector<Vector2> points;
    Vector2 least{1e9f, 1e9f}, most{-1e9f, -1e9f};
    float line = 0;
  };
  PixelShape ToPixelShape(const Shape& shape, float reach) const;
  void FillFlat(const Coverage& cover, Color color) const;
  void FillShaded(const Coverage& inside, Color color, int rim, float top, float bottom) const;
  void FillEverywhere(Color color, bool isFlat) const;
};

}  // namespace Engine
