#include "engine/screen/Texts.h"

#include <algorithm>
#include <cmath>

#include "engine/data/Text.h"
#include "engine/screen/Directions.h"

namespace Engine {
namespace {

bool IsIdeographic(char32_t code) {
  return (code >= 0x2E80 && code < 0xA000) || (code >= 0xF900 && code < 0xFB00) || (code >= 0xFF00 && code < 0xFFF0);
}

// Chinese and Japanese break between any two letters, but for these.
bool MayNotBegin(char32_t code) {
  return std::u32string_view(U"、。，．！？：；）」』】〉》ー…・ぁぃぅぇぉっゃゅょァィゥェォッャュョ%").contains(code);
}
bool MayNotEnd(char32_t code) { return std::u32string_view(U"（「『【〈《").contains(code); }

// Marks stand with the letter before them.
bool IsMark(char32_t code) {
  return (code >= 0x300 && code < 0x370) || code == 0xE31 || (code >= 0xE34 && code <= 0xE3A) ||
         (code >= 0xE47 && code <= 0xE4E) || (code >= 0x64B && code <= 0x65F) || (code >= 0x5B0 && code <= 0x5C7);
}

bool MayBreak(char32_t before, char32_t after) {
  if (after == ' ' || after == '\n') return false;
  if (before == ' ' || before == '\n' || before == '-' || before == 0x200B) return true;
  return (IsIdeographic(before) || IsIdeographic(after)) && !MayNotBegin(after) && !MayNotEnd(before);
}

int OutlineOf(const TextStyle& style, float scale) { return int(std::lround(style.outline * scale)); }

}  // namespace

Texts::Letters Texts::ChooseFaces(const TextStyle& style) {
  const std::vector<StyledLetter> styled = ReadRichText(style);
  Letters letters;
  for (auto begin = styled.begin(); begin != styled.end();) {
    const auto end = std::ranges::find(begin, styled.end(), U'\n', &StyledLetter::code);
    AddParagraph(letters, {begin, end});
    begin = end;
    if (begin != styled.end()) letters.push_back({*begin++, 0, 0});
  }
  return letters;
}

void Texts::AddParagraph(Letters& letters, std::span<const StyledLetter> paragraph) {
  std::u32string text;
  for (const StyledLetter& letter : paragraph) text += letter.code;
  const std::vector<int> levels = LevelsOf(text);
  int face = 0;
  for (size_t i = 0; i < paragraph.size(); ++i) {
    // The faces of scripts that read from the right set everything that way.
    if (levels[i] % 2 == 0 && Fonts::ReadsFromRight(face)) face = 0;
    if (!IsMark(text[i])) face = fonts.FaceFor(text[i], face);
    letters.push_back({paragraph[i], face, levels[i]});
  }
}

// Runs from left to right.
std::vector<Texts::Run> Texts::MakeRuns(Span letters) {
  std::vector<Run> runs;
  std::vector<int> levels;
  for (const Letter& letter : letters) {
    if (letter.code == '\n') continue;
    if (runs.empty() || runs.back().face != letter.face || runs.back().style != letter.style ||
        levels.back() != letter.level) {
      runs.push_back({letter.style, letter.face, {}});
      levels.push_back(letter.level);
    }
    const bool isTurned = letter.level % 2 == 1 && !Fonts::ReadsFromRight(letter.face);
    std::u32string& text = runs.back().text;
    text.insert(isTurned ? text.begin() : text.end(), isTurned ? Mirrored(letter.code) : letter.code);
  }
  std::vector<Run> ordered;
  for (const size_t i : OrderFromLeft(levels)) ordered.push_back(std::move(runs[i]));
  return ordered;
}

int Texts::WidthOf(const Run& run, int size) {
  int width = 0;
  TTF_SizeUTF8(fonts.Get(run.face, run.style.bold, size), FromCharacters(run.text).c_str(), &width, nullptr);
  return width;
}

int Texts::WidthOf(Span letters, int size) {
  while (!letters.empty() && (letters.back().code == ' ' || letters.back().code == '\n'))
    letters = letters.first(letters.size() - 1);
  int width = 0;
  for (const Run& run : MakeRuns(letters)) width += WidthOf(run, size);
  return width;
}

void Texts::AddLine(Layout& layout, Span letters) {
  while (!letters.empty() && (letters.back().code == ' ' || letters.back().code == '\n'))
    letters = letters.first(letters.size() - 1);
  layout.width = std::max(layout.width, WidthOf(letters, layout.size));
  layout.lines.emplace_back(letters.begin(), letters.end());
}

size_t Texts::HowManyFit(Span letters, int size, int width) {
  // A line is short beside all that follows it, so the search begins near.
  size_t fits = 0, tooMany = 16;
  for (; tooMany <= letters.size() && WidthOf(letters.first(tooMany), size) <= width; tooMany *= 2) fits = tooMany;
  tooMany = std::min(tooMany, letters.size() + 1);
  while (tooMany - fits > 1) {
    const size_t half = (fits + tooMany) / 2;
    (WidthOf(letters.first(half), size) <= width ? fits : tooMany) = half;
  }
  while (fits > 0 && fits < letters.size() && IsMark(letters[fits].code)) --fits;
  return fits;
}

Texts::Layout Texts::Arrange(Span letters, int size, int width) {
  Layout layout{.lines = {}, .size = size};
  while (!letters.empty()) {
    const auto lineBreak = std::ranges::find(letters, U'\n', &Letter::code);
    size_t end = std::min(size_t(lineBreak - letters.begin()) + 1, letters.size());
    const size_t fits = width > 0 ? std::max<size_t>(HowManyFit(letters.first(end), size, width), 1) : end;
    if (fits < end) {
      size_t wordEnd = fits;
      while (wordEnd > 0 && wordEnd < end && !MayBreak(letters[wordEnd - 1].code, letters[wordEnd].code)) --wordEnd;
      layout.splitsWords |= wordEnd == 0;
      end = wordEnd ? wordEnd : fits;
    }
    AddLine(layout, letters.first(end));
    letters = letters.subspan(end);
  }
  return layout;
}

bool Texts::Layout::FitsInto(Bounds bounds) const {
  // A line may be as low as its letters. Places that were measured for a text hold it in spite of rounding.
  const int height = Height() - LineHeight() + size;
  return !splitsWords && (!bounds.width || width <= bounds.width + 1) &&
         (!bounds.height || height <= bounds.height + 1);
}

// Ends the text where its place ends, with "…".
void Texts::Cut(Layout& layout, Bounds bounds) {
  const int fitting = bounds.height ? (bounds.height + 1 - layout.size) / layout.LineHeight() + 1 : 1 << 20;
  const size_t lines = std::clamp<size_t>(size_t(std::max(fitting, 1)), 1, layout.lines.size());
  const bool isTooLong = lines < layout.lines.size();
  layout.lines.resize(lines);
  Letters& last = layout.lines.back();
  if (last.empty() || (!isTooLong && WidthOf(last, layout.size) <= bounds.width + 1)) return;
  Letter end = last.front();
  end.code = U'…';
  end.face = 0;
  last.resize(HowManyFit(last, layout.size, bounds.width - WidthOf(Span(&end, 1), layout.size)));
  while (!last.empty() && last.back().code == ' ') last.pop_back();
  last.push_back(end);
  layout.width = bounds.width;
}

Texts::Layout Texts::Fit(const TextStyle& style, Bounds bounds, float scale) {
  const Letters letters = ChooseFaces(style);
  const int width = style.wraps && bounds.width ? bounds.width + 1 : 0;
  const auto balanced = [&](Layout layout) {
    const bool matters = style.horizontal == Align::Center && width > 0 && layout.lines.size() > 1;
    return matters ? Balance(letters, std::move(layout)) : layout;
  };
  int size = std::max(1, int(std::lround(style.size * scale)));
  Layout layout = Arrange(letters, size, width);
  if (!style.shrinksToFit || layout.lines.empty() || layout.FitsInto(bounds)) return balanced(std::move(layout));

  int fits = std::max(1, size / 2);
  layout = Arrange(letters, fits, width);
  if (!layout.FitsInto(bounds)) {
    Cut(layout, bounds);
    return layout;
  }
  while (size - fits > 1) {
    const int half = (size + fits) / 2;
    Layout tried = Arrange(letters, half, width);
    if (tried.FitsInto(bounds)) {
      layout = std::move(tried);
      fits = half;
    } else {
      size = half;
    }
  }
  return balanced(std::move(layout));
}

Texts::Bounds Texts::Measure(const TextStyle& style, int width, float scale) {
  const Layout layout = Arrange(ChooseFaces(style), std::max(1, int(std::lround(style.size * scale))),
                                style.wraps && width > 0 ? width + 1 : 0);
  return {layout.width, layout.Height()};
}

int Texts::MarginOf(const TextStyle& style, float scale) { return 3 + 2 * OutlineOf(style, scale); }

// The same number of lines, about as long as each other: no word stands alone on the last one.
Texts::Layout Texts::Balance(Span letters, Layout layout) {
  int tooNarrow = layout.width / 2, fits = layout.width;
  while (fits - tooNarrow > std::max(layout.size / 2, 1)) {
    const int half = (tooNarrow + fits) / 2;
    Layout tried = Arrange(letters, layout.size, half);
    const bool isAsGood = tried.lines.size() == layout.lines.size() && !tried.splitsWords;
    (isAsGood ? fits : tooNarrow) = half;
    if (isAsGood) layout = std::move(tried);
  }
  return layout;
}

Pixels Texts::Draw(const TextStyle& style, Bounds bounds, float scale) {
  const Layout layout = Fit(style, bounds, scale);
  const int margin = MarginOf(style, scale), outline = OutlineOf(style, scale);
  Pixels pixels(layout.width + 2 * margin, layout.Height() + 2 * margin);
  if (outline > 0) DrawLines(pixels, layout, style, margin, {.outline = outline});
  DrawLines(pixels, layout, style, margin, {.isLit = style.outline > 0});
  pixels.SpreadColors();
  return pixels;
}

void Texts::DrawLines(Pixels& pixels, const Layout& layout, const TextStyle& style, int margin, Pass pass) {
  const int ascent = layout.size + layout.size / 25;
  int top = margin;
  for (const Letters& line : layout.lines) {
    const int room = layout.width - WidthOf(line, layout.size);
    int x = margin + (style.horizontal == Align::Start ? 0 : style.horizontal == Align::Center ? room / 2 : room);
    for (Run& run : MakeRuns(line)) {
      if (pass.outline > 0) run.style = {.color = style.outlineColor, .bold = run.style.bold};
      DrawRun(pixels, run, x, top + ascent, layout.size, pass);
      x += WidthOf(run, layout.size);
    }
    top += layout.LineHeight();
  }
}

void Texts::DrawRun(Pixels& pixels, const Run& run, int x, int baseline, int size, Pass pass) {
  TTF_Font* font = fonts.Get(run.face, run.style.bold, size, pass.outline);
  const std::unique_ptr<SDL_Surface, decltype(&SDL_FreeSurface)> drawn(
      TTF_RenderUTF8_Blended(font, FromCharacters(run.text).c_str(), {255, 255, 255, 255}), &SDL_FreeSurface);
  if (!drawn) return;
  x -= pass.outline;
  const int top = baseline - pass.outline - TTF_FontAscent(fonts.Get(run.face, run.style.bold, size));
  const auto colorAt = [&, color = run.style.color](int y) {
    if (!pass.isLit) return color;
    const float down = std::clamp(float(y - baseline + size * 7 / 10) / (float(size) * 0.7f), 0.0f, 1.0f);
    return Color{color.r, color.g * (1 - 0.14f * down), color.b * (1 - 0.42f * down), color.a};
  };
  // A frame is thicker below, as if the letters stood out.
  for (int down = (pass.outline + 1) / 2; down >= 0; --down)
    for (int v = std::max(0, -top); v < drawn->h && top + v + down < pixels.height; ++v) {
      const auto* row = reinterpret_cast<const Uint32*>(static_cast<const char*>(drawn->pixels) + v * drawn->pitch);
      const Color color = colorAt(top + v);
      for (int u = std::max(0, -x); u < drawn->w && x + u < pixels.width; ++u)
        if (row[u] >> 24) pixels.Blend(x + u, top + v + down, color, float(row[u] >> 24) / 255);
    }
  if (!run.style.underline) return;
  for (int v = baseline + size / 10; v < std::min(baseline + size / 10 + std::max(1, size / 14), pixels.height); ++v)
    for (int u = 0; u < drawn->w && x + u < pixels.width; ++u) pixels.Blend(x + u, v, run.style.color, 1);
}

}  // namespace Engine
