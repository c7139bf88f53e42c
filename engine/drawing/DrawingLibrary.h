#pragma once

#include <cstddef>
#include <map>
#include <optional>
#include <span>
#include <string>
#include <vector>

#include "engine/drawing/Brush.h"

namespace Engine {

struct DrawingStep {
  enum class Kind { Fill, Set, Pen, Use };
  struct Placement {
    Vector2 center;
    float scale;
  };

  Kind kind = Kind::Fill;
  std::string name;                    // Set: the colour to change; Use: the drawing
  Paint paint;                         // Fill and Set
  Shape shape;                         // Fill
  std::optional<Placement> placement;  // Use
  float pen = 1;                       // Pen
};

using Drawing = std::vector<DrawingStep>;

// The drawing that a name finds.
struct DrawingMatch {
  const Drawing* drawing = nullptr;
  std::string wildcard = {};  // what the "*" in its name and in its steps stands for

  explicit operator bool() const { return drawing != nullptr; }
};

// The parsed contents of the drawing files. assets/Drawings/README.md describes their language.
struct DrawingLibrary {
  static constexpr int maxDepth = 8;  // of drawings that use each other

  // The drawing with this name, else one whose name is a matching pattern and that has all the drawings it uses.
  DrawingMatch Find(std::string_view name, int depth = 0) const;
  // The drawing that a Use step names, in a drawing that was found with this wildcard.
  DrawingMatch FindUsed(const DrawingStep& step, std::string_view wildcard, int depth) const;

  std::vector<Drawing> drawings;
  std::map<std::string, std::size_t, std::less<>> names;  // the index in `drawings`
  std::vector<std::string> patterns;                      // the names with a "*"
  NamedColors colors;
  std::map<std::string, std::vector<Color>, std::less<>> choices;
};

struct DrawingFile {
  std::string name;  // for error messages
  std::string text;
};

// Throws a std::runtime_error at the first mistake. Its message starts with "file:line: ".
DrawingLibrary ParseDrawings(std::span<const DrawingFile> files);

}  // namespace Engine
