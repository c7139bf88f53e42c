#pragma once

#include <expected>
#include <map>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Vector.h"
#include "engine/drawing/Pixels.h"

namespace Engine {

class Coverage;

using NamedColors = std::map<std::string, Color, std::less<>>;

// A named colour, lightened or darkened.
struct Tone {
  std::string color;
  float opacity = 1;
  float lightness = 0;  // -1 to 1
};

struct Paint {
  Tone tone;
  std::optional<Tone> bottom;  // of a gradient, which starts with `tone` at the top of the shape
  bool flat = false;           // without outline, light and shade
  bool glows = false;          // fades out from the middle of the shape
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
  int depth = 0;  // of nested drawings
  float pen = 1;  // scales outlines, and the light and shade along them

  Vector2 ToPixels(Vector2 point) const { return corner + point * scale; }
  Color ColorOf(const Tone& tone) const;
  void Fill(const Shape& shape, const Paint& paint) const;

 private:
  // A shape in pixel coordinates, and its bounding box with the outline.
  struct PixelShape {
    std::vector<Vector2> points;
    Vector2 least{1e9f, 1e9f}, most{-1e9f, -1e9f};
    float line = 0;
  };
  // A colour that changes from one row of pixels to another.
  struct Gradient {
    Color from, to;
    float top = 0, bottom = 1;

    Color At(int y) const;
  };
  PixelShape ToPixelShape(const Shape& shape, float reach) const;
  Gradient GradientOf(const Paint& paint, float top, float bottom) const;
  void FillFlat(const Coverage& cover, const Gradient& gradient) const;
  void FillShaded(const Coverage& inside, const Gradient& gradient, int rim) const;
  void FillEverywhere(const Gradient& gradient) const;
};

}  // namespace Engine
