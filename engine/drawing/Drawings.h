#pragma once

#include <span>
#include <string>
#include <string_view>

#include "engine/assets/Picture.h"
#include "engine/drawing/DrawingLibrary.h"
#include "engine/drawing/Pixels.h"

namespace Engine {

// One drawing of a layered picture. `Colors` replaces colours of the palette by name, in this layer only.
struct DrawingLayer {
  std::string Key;
  NamedColors Colors = {};
};

// The part of the drawings' plane that a layered picture shows, in their coordinates: 0 to 100, y downwards. Its width
// follows from the picture's aspect ratio.
struct DrawingView {
  Vector2 Center{50, 50};
  float Height = 100;
};

// Draws the pictures that have no file, without needing a screen. The same key always gives the same picture.
// assets/Drawings/README.md explains how drawings are written, and which drawing a key gets.
//
//   const DrawingLayer figure[] = {{"body", {{"skin", tan}}}, {"hair-bun", {{"A", auburn}}}};
//   Picture face = System<Drawings>().DrawLayers(figure, {.Center = {50, 20}, .Height = 30}, 256, 256);
//
// Pictures.h has the opacity and the opaque bounds of any picture, drawn or not.
class Drawings {
 public:
  static constexpr bool IsSystem = true;

  // Loads the files below assets/Drawings/. Throws a std::runtime_error when there are none, or one has a mistake.
  Drawings();
  explicit Drawings(std::span<const DrawingFile> files) : library(ParseDrawings(files)) {}

  // The drawing of the key, centred and as large as it fits.
  Pixels Draw(std::string_view key, int width, int height) const;

  // The highest opacity, 0 to 1, in an area of what Draw returns. Only that area is drawn.
  float OpacityIn(std::string_view key, int width, int height, const PixelArea& area) const;

  // Draws the layers from back to front on a clear ground. They share one plane and aren't fitted, so parts that are
  // drawn for one figure line up. A layer without a drawing is left out. Show the result in an Image, or EncodePng it.
  Picture DrawLayers(std::span<const DrawingLayer> layers, const DrawingView& view, int width, int height) const;

  // Whether the key has a drawing, rather than a placeholder.
  bool Knows(std::string_view key) const;

 private:
  // The area that a drawing needs: its square, or more when it reaches beyond it.
  struct Extent {
    Vector2 least{0, 0}, most{100, 100};
    bool isScene = false;  // then what lies beyond the square is seen in wide and tall pictures
  };

  DrawingMatch FindOrPlaceholder(std::string_view key) const;
  DrawingMatch NestedIn(const DrawingMatch& outer, const DrawingStep& step, const Brush& brush) const;
  NamedColors ColorsFor(std::string_view name) const;

  Pixels DrawArea(std::string_view key, int width, int height, const PixelArea& area) const;
  void Measure(const DrawingMatch& match, const Brush& brush, Extent& extent) const;
  void Run(const DrawingMatch& match, Brush brush) const;

  DrawingLibrary library;
};

}  // namespace Engine
