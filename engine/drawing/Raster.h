#pragma once

#include <array>
#include <cstdint>
#include <vector>

#include "engine/drawing/Pixels.h"

namespace Engine {

// A picture in the form in which the processor paints it fastest: 0xAARRGGBB, each colour multiplied by its opacity.
//
//   Raster frame(540, 960);
//   frame.Fill(frame.Area(), {0, 0, 0, 255});
//   frame.Paint(Raster(pixels), {.part = {0, 0, 80, 80}, .x = 10, .y = 10, .width = 80, .height = 80,
//                                .mask = frame.Area()});
class Raster {
 public:
  using Tint = std::array<std::uint8_t, 4>;  // red, green, blue and opacity
  // Where a part of a picture lands. It is stretched to this rectangle, and then turned about its middle.
  struct Place {
    PixelArea part;
    float x = 0, y = 0, width = 0, height = 0;
    double angle = 0;         // clockwise, in degrees
    bool isMirrored = false;  // upside down, before it is turned
    bool isOpaque = false;    // the picture hides what is behind it
    Tint tint{255, 255, 255, 255};
    PixelArea mask;
  };

  Raster() = default;
  Raster(int itsWidth, int itsHeight);
  explicit Raster(const Pixels& pixels);

  int Width() const { return width; }
  int Height() const { return height; }
  PixelArea Area() const { return {0, 0, width, height}; }
  const std::uint32_t* Row(int y) const { return pixels.data() + std::size_t(y) * std::size_t(width); }

  void Fill(PixelArea area, Tint color);
  void Paint(const Raster& picture, const Place& place);

  // Saves the pixels of an area, and blends them back over what has been painted there since.
  void CopyTo(Raster& copy, PixelArea area) const;
  void FadeBack(const Raster& before, PixelArea area, std::uint8_t opacity);

 private:
  std::uint32_t* Line(int y) { return pixels.data() + std::size_t(y) * std::size_t(width); }
  void PaintUnscaled(const Raster& picture, const Place& place, PixelArea area);
  void PaintTransformed(const Raster& picture, const Place& place);

  int width = 0, height = 0;
  std::vector<std::uint32_t> pixels;
  std::vector<std::uint32_t> sampled;  // a row of a picture that is being turned or stretched
};

}  // namespace Engine
