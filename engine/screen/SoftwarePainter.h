#pragma once

#include <SDL.h>
#include <deque>
#include <span>

#include "engine/drawing/Raster.h"
#include "engine/screen/DrawList.h"

namespace Engine {

// Paints a DrawList with the processor, several times as fast as SDL's software renderer would.
class SoftwarePainter {
 public:
  explicit SoftwarePainter(SDL_Renderer* target) : renderer(target) {}

  void Paint(const DrawList& list);

 private:
  using Commands = std::span<const DrawList::Command>;

  void Paint(Commands commands, float opacity, size_t depth);
  void PaintSprite(const DrawList::Sprite& sprite, float opacity);
  void Show();

  SDL_Renderer* renderer;
  Raster frame;
  std::deque<Raster> copies;  // of what lies behind the groups that are being faded, one inside the other
  TexturePtr shown;           // as large as the frame
};

}  // namespace Engine
