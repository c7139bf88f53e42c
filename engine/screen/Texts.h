#pragma once

#include <span>
#include <string>
#include <vector>

#include "engine/drawing/Pixels.h"
#include "engine/screen/Fonts.h"
#include "engine/ui/RichText.h"

namespace Engine {

// Sets texts: chooses fonts, breaks lines, makes them fit, and draws them into pixels.
class Texts {
 public:
  struct Bounds {
    int width = 0, height = 0;  // in pixels; 0: no limit
  };

  // The text as it fits into the bounds, with a margin around it; `scale` is pixels per logical unit.
  Pixels Draw(const TextStyle& style, Bounds bounds, float scale);
  Bounds Measure(const TextStyle& style, int width, float scale);

  static int MarginOf(const TextStyle& style, float scale);

 private:
  struct Letter : StyledLetter {
    int face;
    int level;  // see Directions.h
  };
  using Letters = std::vector<Letter>;
  using Span = std::span<const Letter>;
  // Letters of one style and face, drawn at once.
  struct Run {
    LetterStyle style;
    int face = 0;
    std::u32string text;
  };
  struct Layout {
    std::vector<Letters> lines;
    int size = 0;
    int width = 0;
    bool splitsWords = false;

    int LineHeight() const { return (size * 13 + 5) / 10; }
    int Height() const { return int(lines.size()) * LineHeight(); }
    bool FitsInto(Bounds bounds) const;
  };

  Letters ChooseFaces(const TextStyle& style);
  void AddParagraph(Letters& letters, std::span<const StyledLetter> paragraph);
  Layout Fit(const TextStyle& style, Bounds bounds, float scale);
  Layout Arrange(Span letters, int size, int width);
  Layout Balance(Span letters, Layout layout);
  void AddLine(Layout& layout, Span letters);
  void Cut(Layout& layout, Bounds bounds);
  size_t HowManyFit(Span letters, int size, int width);

  static std::vector<Run> MakeRuns(Span letters);
  int WidthOf(const Run& run, int size);
  int WidthOf(Span letters, int size);
  // Framed letters are drawn twice: the frames, then the letters, which are golden below.
  struct Pass {
    int outline = 0;
    bool isLit = false;
  };
  void DrawLines(Pixels& pixels, const Layout& layout, const TextStyle& style, int margin, Pass pass);
  void DrawRun(Pixels& pixels, const Run& run, int x, int baseline, int size, Pass pass);

  Fonts fonts;
};

}  // namespace Engine
