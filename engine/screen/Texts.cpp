/*
 * Measures texts and paints them into pixels, both through LayOutText with the same normalized
 * limit, so that the line breaks agree. Measure keeps its results in a cache under LayoutHash.
 * Draw turns the logical font size into whole pixels, sizes the picture by the real letters, and
 * goes over the lines once for the outline, if there is one, and once for the letters.
 */
#include "engine/screen/Texts.h"

#include <algorithm>
#include <cmath>

namespace Engine {
namespace {

constexpr size_t MostMeasured = 16384;

int Rounded(float length) { return int(std::lround(length)); }

int OutlineOf(const TextStyle& style, float scale) { return Rounded(style.outline * scale); }

// Limits that differ by a rounding error share a cache entry.
Vector2 Normalized(Vector2 limit) {
  const auto whole = [](float length) { return length > 0 ? std::min(std::round(length), Texts::MaxLength) : 0; };
  return {whole(limit.x), whole(limit.y)};
}

// An empty text is one line high.
float HeightOf(const TextLayout& layout) {
  return layout.LineHeight() * float(std::max<size_t>(layout.lines.size(), 1));
}

}  // namespace

StyleHash Texts::LayoutHash(const TextStyle& style, Vector2 limit) {
  limit = Normalized(limit);
  StyleHash hash;
  // The layout reads no more than PartThatMayFit, so texts of one length that differ behind it may
  // share an entry. The colours of the style are left out, since they move no letter.
  hash.Add('T').Add(limit.x).Add(limit.y).Add(PartThatMayFit(style, limit)).Add(style.text.size()).Add(style.hasTags);
  return hash.Add(style.size).Add(style.weight).Add(style.horizontal).Add(style.wraps).Add(style.shrinksTo);
}

TextMetrics Texts::Measure(const TextStyle& style, Vector2 limit) {
  const std::uint64_t key = LayoutHash(style, limit).Value();
  if (const auto found = measured.find(key); found != measured.end()) return found->second;
  if (measured.size() >= MostMeasured) measured.clear();
  const TextLayout layout = LayOutText(fonts, style, Normalized(limit));
  // The width is rounded up, because the result may come back as the limit: with 120 for a line of
  // 120.3, the line could wrap.
  return measured[key] = {{std::ceil(layout.width), std::round(HeightOf(layout))}, layout.fits};
}

int Texts::MarginOf(const TextStyle& style, float scale) { return 3 + 2 * OutlineOf(style, scale); }

int Texts::WidthOf(const TextLayout::Line& line, int fontSize) {
  int width = 0;
  for (const TextRun& run : line) width += fonts.WidthOf(run.text, run.face, run.style.bold, fontSize);
  return width;
}

int Texts::WidthOf(const TextLayout& layout, int fontSize) {
  int width = 0;
  for (const TextLayout::Line& line : layout.lines) width = std::max(width, WidthOf(line, fontSize));
  return width;
}

Pixels Texts::Draw(const TextStyle& style, Vector2 limit, float scale) {
  const TextLayout layout = LayOutText(fonts, style, Normalized(limit));
  const int margin = MarginOf(style, scale), outline = OutlineOf(style, scale);
  // Fonts come in whole pixels, and the nearest size may be a little too wide.
  int fontSize = std::max(1, Rounded(layout.fontSize * scale));
  int width = WidthOf(layout, fontSize);
  // Up to 2 pixels too many are accepted: a limit of 300 at scale 0.5 allows 152. The picture
  // takes its width from the letters, so the excess isn't cut off.
  if (fontSize > 1 && width > Rounded(limit.x * scale) + 2) width = WidthOf(layout, --fontSize);

  Pixels pixels(width + 2 * margin, Rounded(HeightOf(layout) * scale) + 2 * margin);
  if (outline > 0) DrawLines(pixels, layout, style, scale, {.fontSize = fontSize, .outline = outline});
  // An outline of 1 at scale 0.33 rounds to no pixels, but the letters still turn golden, because
  // this asks the style.
  DrawLines(pixels, layout, style, scale, {.fontSize = fontSize, .isGolden = style.outline > 0});
  return pixels;
}

void Texts::DrawLines(Pixels& pixels, const TextLayout& layout, const TextStyle& style, float scale, Pass pass) {
  const int margin = MarginOf(style, scale);
  float baseline = layout.fontSize * 1.02f;
  for (const TextLayout::Line& line : layout.lines) {
    const int room = pixels.width - 2 * margin - WidthOf(line, pass.fontSize);
    int x = margin + AlignOffset(style.horizontal, room);
    for (TextRun run : line) {
      if (pass.outline > 0) run.style = {.color = style.outlineColor, .bold = run.style.bold};
      DrawRun(pixels, run, x, margin + Rounded(baseline * scale), pass);
      x += fonts.WidthOf(run.text, run.face, run.style.bold, pass.fontSize);
    }
    // Adding up logical units and rounding once per line keeps errors from growing: size 50 at
    // scale 0.5 has baselines at 51 and 116, which are pixels 26 and 58.
    baseline += layout.LineHeight();
  }
}

void Texts::DrawRun(Pixels& pixels, const TextRun& run, int x, int baseline, Pass pass) {
  const int size = pass.fontSize;
  TTF_Font* font = fonts.Get(run.face, run.style.bold, size, pass.outline);
  const std::unique_ptr<SDL_Surface, decltype(&SDL_FreeSurface)> drawn(
      TTF_RenderUTF8_Blended(font, run.text.c_str(), {255, 255, 255, 255}), &SDL_FreeSurface);
  if (!drawn) return;
  // The outlined surface is larger by the outline on each side, hence the shift to the left and
  // up. The ascent comes from the font without an outline, so both passes share a baseline.
  x -= pass.outline;
  const int top = baseline - pass.outline - TTF_FontAscent(fonts.Get(run.face, run.style.bold, size));
  const auto colorAt = [&, color = run.style.color](int y) {
    if (!pass.isGolden) return color;
    // Runs from 0 at seven tenths of the size above the baseline to 1 on it, where white becomes
    // 1, 0.86, 0.58.
    const float down = std::clamp(float(y - baseline + size * 7 / 10) / (float(size) * 0.7f), 0.0f, 1.0f);
    return Color{color.r, color.g * (1 - 0.14f * down), color.b * (1 - 0.42f * down), color.a};
  };
  // An outline is thicker below, as if the letters stood out.
  for (int down = (pass.outline + 1) / 2; down >= 0; --down)
    for (int v = std::max(0, -top); v < drawn->h && top + v + down < pixels.height; ++v) {
      // Rows are found by the pitch, which may exceed four bytes per pixel. Blended text is ARGB,
      // so the top byte holds the coverage.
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
