#pragma once

#include <cstddef>
#include <map>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/core/Vector.h"
#include "engine/drawing/Brush.h"
#include "engine/drawing/Pixels.h"

namespace Engine {

// Draws the pictures that have no file, each from its key and always the same way. The drawings are data:
// assets/Drawings.txt lists them and explains how they are written.
//
// Which drawing a key gets, for "Items/Textures/lamp-without-a-shade":
//  1. the one named "textures/lamp-without-a-shade", then "textures/": a folder with a look of its own
//  2. the one named "lamp-without-a-shade"
//  3. the last word before the first "with", "of", "for" ... that has a drawing (lamp), then any other such word
//  4. one of those named "thing", so that unknown keys still differ
class Drawings {
 public:
  explicit Drawings(std::string_view text);

  Pixels Draw(std::string_view key, int width, int height) const;

  // Whether the key has a drawing of its own, rather than an unknown thing's.
  bool Knows(std::string_view key) const;

 private:
  struct Step {
    std::string what;  // a shape, or "set", "use", "key"
    std::string name;  // of the drawing to use
    Paint paint;
    Shape shape;
    std::vector<float> numbers;
  };
  using Steps = std::vector<Step>;
  using Colors = Brush::Colors;

  void ReadLine(std::string_view line);
  void ReadColors(std::string_view kind, std::vector<std::string_view> words);
  void ReadStep(std::string_view text);
  static Paint ReadPaint(std::string_view text);

  const Steps* Find(std::string_view name) const;
  const Steps* FindFor(std::string_view key) const;
  const Steps* FindByWords(std::string_view name) const;
  const Steps* AThingFor(std::string_view name) const;
  Colors ColorsFor(std::string_view name) const;

  // What a drawing needs: its square, or more when it reaches beyond it.
  struct Bounds {
    Vector2 least{0, 0}, most{100, 100};
  };
  void Measure(const Steps& steps, const Brush& brush, Bounds& bounds) const;
  void Run(const Steps& steps, Brush brush) const;
  std::pair<const Steps*, Brush> Enter(const Step& step, const Brush& brush) const;

  std::vector<Steps> drawings;
  std::map<std::string, std::size_t, std::less<>> names;  // to the place in `drawings`
  std::vector<std::size_t> things;
  Colors colors;                               // by name
  Colors materials;                            // a word in a key that gives the thing its main colour
  std::map<char, std::vector<Color>> choices;  // what A and B are when no word says it
  std::vector<std::string> linkingWords;
};

}  // namespace Engine
