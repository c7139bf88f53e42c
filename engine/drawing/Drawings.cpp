/*
 * Turns keys into pictures. A key is put in lower case, looked up in the library and drawn by Run,
 * which follows the steps with a Brush and calls itself for used drawings. Draw and OpacityIn go
 * through DrawArea, which has Measure find the extent first and then fits it to the picture.
 * DrawLayers does neither: its view sets one scale for all layers. After construction the library
 * is only read.
 */
#include "engine/drawing/Drawings.h"

#include <algorithm>
#include <stdexcept>

#include "engine/assets/Assets.h"
#include "engine/data/Text.h"

namespace Engine {
namespace {

std::vector<DrawingFile> ReadShippedFiles() {
  const Assets assets;
  std::vector<DrawingFile> files;
  for (const std::string& path : assets.TextsIn("Drawings"))
    files.push_back({"assets/" + path + ".txt", assets.ReadText(path).value_or("")});
  if (files.empty()) throw std::runtime_error("The drawings are missing: assets/Drawings/");
  return files;
}

unsigned HashOf(std::string_view text) {
  unsigned hash = 2166136261u;
  // The cast matters: char may be signed, and a name has to give the same hash on each platform.
  for (const char c : text) hash = (hash ^ static_cast<unsigned char>(c)) * 16777619u;
  // Folds high bits into the low ones, which decide the remainders in ColorsFor.
  return hash ^ hash >> 15;
}

// Without a slash rfind gives npos, and npos + 1 is 0, so the whole key is returned.
std::string_view LastPart(std::string_view key) { return key.substr(key.rfind('/') + 1); }

std::string PlaceholderKeyOf(std::string_view key) {
  return std::string(key.substr(0, key.size() - LastPart(key).size())) + "placeholder";
}

// A layer's colours may come from another player's data.
Color Clamped(Color color) {
  // A NaN fails the comparison too, and becomes 0.
  const auto clamp = [](float channel) { return channel > 0 ? std::min(channel, 1.0f) : 0; };
  return {clamp(color.r), clamp(color.g), clamp(color.b), 1};
}

// The brush for the drawing that a step nests in its own.
Brush NestedBrush(const DrawingStep& step, const Brush& outer) {
  Brush inner = outer;
  ++inner.depth;
  if (step.placement) {
    inner.scale = outer.scale * step.placement->scale;
    // Puts the nested 50, 50 on the placement's centre: if that is at pixel 60, 80 and the inner
    // scale is 1, the corner is 10, 30.
    inner.corner = outer.ToPixels(step.placement->center) - Vector2{50, 50} * inner.scale;
  }
  return inner;
}

}  // namespace

Drawings::Drawings() : Drawings(ReadShippedFiles()) {}

DrawingMatch Drawings::FindOrPlaceholder(std::string_view key) const {
  if (DrawingMatch own = library.Find(key)) return own;
  if (DrawingMatch ofFolder = library.Find(PlaceholderKeyOf(key))) return ofFolder;
  return library.Find("placeholder");
}

// Steps of other kinds give an empty match, so callers may ask about any step. The depth ends
// drawings that use each other in a circle.
DrawingMatch Drawings::NestedIn(const DrawingMatch& outer, const DrawingStep& step, const Brush& brush) const {
  return step.kind == DrawingStep::Kind::Use ? library.FindUsed(step, outer.wildcard, brush.depth) : DrawingMatch();
}

bool Drawings::Knows(std::string_view key) const { return bool(library.Find(ToLower(key))); }

NamedColors Drawings::ColorsFor(std::string_view name) const {
  NamedColors colors = library.colors;
  unsigned hash = HashOf(name);
  for (const auto& [role, choice] : library.choices) {
    // Dividing gives each choice its own part of the hash: from 17, a choice of 3 takes colour 2
    // and leaves 5, of which a choice of 4 takes colour 1. The map is in name order, so adding a
    // choice can change what later ones pick.
    colors[role] = choice[hash % choice.size()];
    hash /= unsigned(choice.size());
  }
  return colors;
}

Pixels Drawings::Draw(std::string_view key, int width, int height) const {
  return DrawArea(key, width, height, {0, 0, width, height});
}

float Drawings::OpacityIn(std::string_view key, int width, int height, const PixelArea& area) const {
  const Pixels pixels = DrawArea(key, width, height, area);
  std::uint8_t highest = 0;
  for (size_t i = 3; i < pixels.rgba.size(); i += 4) highest = std::max(highest, pixels.rgba[i]);
  return float(highest) / 255;
}

Picture Drawings::DrawLayers(std::span<const DrawingLayer> layers, const DrawingView& view, int width,
                             int height) const {
  Pixels pixels(width, height);
  const float scale = float(height) / view.Height;
  const Vector2 corner = Vector2{float(width), float(height)} * 0.5f - view.Center * scale;
  for (const DrawingLayer& layer : layers) {
    const std::string key = ToLower(layer.Key);
    Brush brush{pixels, corner, scale, ColorsFor(LastPart(key))};
    for (const auto& [name, color] : layer.Colors) brush.colors[name] = Clamped(color);
    if (const DrawingMatch match = library.Find(key)) Run(match, std::move(brush));
  }
  return {.Width = width, .Height = height, .Rgba = std::move(pixels.rgba)};
}

Pixels Drawings::DrawArea(std::string_view mixedCase, int width, int height, const PixelArea& area) const {
  Pixels pixels(area.Width(), area.Height());
  const std::string key = ToLower(mixedCase);
  const std::string_view name = LastPart(key);
  const DrawingMatch match = FindOrPlaceholder(key);
  if (!match) return pixels;

  Brush brush{pixels, {}, 1, ColorsFor(name)};
  Extent extent;
  Measure(match, brush, extent);
  constexpr float margin = 2;
  const Vector2 size = extent.most - extent.least, middle = (extent.least + extent.most) * 0.5f;
  // The tighter side decides: 100 by 204 units, with margins 104 by 208, get scale 0.5 in a
  // picture of 208 by 104.
  brush.scale = std::min(float(width) / (size.x + 2 * margin), float(height) / (size.y + 2 * margin));
  // Subtracting the area's corner puts its pixels where they would be in the whole picture.
  brush.corner =
      Vector2{float(width), float(height)} * 0.5f - middle * brush.scale - Vector2{float(area.left), float(area.top)};
  Run(match, std::move(brush));
  return pixels;
}

void Drawings::Measure(const DrawingMatch& match, const Brush& brush, Extent& extent) const {
  for (const DrawingStep& step : *match.drawing) {
    if (const DrawingMatch nested = NestedIn(match, step, brush)) Measure(nested, NestedBrush(step, brush), extent);
    extent.isScene |= step.shape.everywhere;
    // One shape that is everywhere ends the measuring, in the outer drawings too. What earlier
    // steps have added stays.
    if (extent.isScene) return;
    const float line = (step.shape.line / 2 + (step.paint.flat ? 0 : Brush::inkWidth)) * brush.scale;
    for (const Vector2 point : step.shape.points) {
      const Vector2 placed = brush.ToPixels(point);
      extent.least = {std::min(extent.least.x, placed.x - line), std::min(extent.least.y, placed.y - line)};
      extent.most = {std::max(extent.most.x, placed.x + line), std::max(extent.most.y, placed.y + line)};
    }
  }
}

// The brush is a copy, so Set and Pen act on later steps of this drawing and on what those use,
// but not on the drawing that uses this one.
void Drawings::Run(const DrawingMatch& match, Brush brush) const {
  for (const DrawingStep& step : *match.drawing) {
    if (step.kind == DrawingStep::Kind::Fill)
      brush.Fill(step.shape, step.paint);
    else if (step.kind == DrawingStep::Kind::Set)
      brush.colors[step.name] = brush.ColorOf(step.paint.tone);
    else if (step.kind == DrawingStep::Kind::Pen)
      brush.pen = step.pen;
    else if (const DrawingMatch nested = NestedIn(match, step, brush))
      Run(nested, NestedBrush(step, brush));
  }
}

}  // namespace Engine
