#pragma once

#include <span>
#include <string_view>

#include "engine/drawing/DrawingLibrary.h"
#include "engine/drawing/Pixels.h"

namespace Engine {

// Draws the pictures that have no file. The same key always gives the same picture. assets/Drawings/README.md explains
// how drawings are written, and which drawing a key gets.
class Drawings {
 public:
  // Loads the files below assets/Drawings/. Throws a std::runtime_error when there are none, or one has a mistake.
  Drawings();
  explicit Drawings(std::span<const DrawingFile> files) : library(ParseDrawings(files)) {}

  // The drawing of the key, centred and as large as it fits.
  Pixels Draw(std::string_view key, int width, int height) const;

  // Whether the key has a drawing, rather than a placeholder.
  bool Knows(std::string_view key) const;

 private:
  // The area that a drawing needs: its square, or more when it reaches beyond it.
  struct Extent {
    Vector2 least{0, 0}, most{100, 100};
  };

  const Drawing* Find(std::string_view name) const;
  const Drawing* FindByKey(std::string_view key) const;
  const Drawing* FindByWords(std::string_view name) const;
  const Drawing* PlaceholderFor(std::string_view name) const;
  const Drawing* NestedIn(const DrawingStep& step, const Brush& brush) const;
  NamedColors ColorsFor(std::string_view name) const;

  void Measure(const Drawing& drawing, const Brush& brush, Extent& extent) const;
  void Run(const Drawing& drawing, Brush brush) const;

  DrawingLibrary library;
};

}  // namespace Engine
