#pragma once

#include <cstddef>
#include <cstdint>
#include <span>
#include <vector>

#include "engine/core/Vector.h"

namespace Engine {

// A rectangle of pixels, without the column `right` and the row `bottom`.
struct PixelArea {
  int left = 0, top = 0, right = 0, bottom = 0;

  int Width() const { return right - left; }
  int Height() const { return bottom - top; }
  bool IsEmpty() const { return Width() <= 0 || Height() <= 0; }
};

// Pixels in memory, rows from the top: 8-bit RGBA, not premultiplied.
struct Pixels {
  int width = 0, height = 0;
  std::vector<std::uint8_t> rgba;

  Pixels() = default;
  Pixels(int w, int h) : width(w), height(h), rgba(std::size_t(w) * std::size_t(h) * 4) {}

  std::uint8_t* At(int x, int y) { return &rgba[(std::size_t(y) * std::size_t(width) + std::size_t(x)) * 4]; }
  const std::uint8_t* At(int x, int y) const {
    return &rgba[(std::size_t(y) * std::size_t(width) + std::size_t(x)) * 4];
  }

  bool IsOpaque() const;
  // The smallest area around the pixels that are at least half opaque.
  PixelArea OpaqueArea() const;

  // Blends the colour over a pixel, with the colour's alpha times `cover`. The pixel must exist.
  void Blend(int x, int y, Color color, float cover);
  // The same for the pixels of a row from `left` onwards, each with its own cover. They may reach beyond the picture.
  void BlendRow(int left, int y, Color color, std::span<const float> covers);

  // Gives fully transparent pixels the colour of their neighbours, so that a scaled picture has no dark edge.
  void SpreadColors();

  // A scaled copy: each new pixel is the mean of the pixels that it covers.
  Pixels Resized(int newWidth, int newHeight) const;

  // Clears everything beyond this fraction of a full circle, clockwise from the top.
  void KeepRadialFill(float amount);

  // Moves the colours towards grey: 0 not at all, 1 completely.
  void Desaturate(float amount);
};

}  // namespace Engine
