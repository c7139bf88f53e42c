#pragma once

#include <SDL.h>
#include <span>
#include <vector>

#include "engine/screen/DrawList.h"

namespace Engine {

// Paints a DrawList with an accelerated renderer.
//
// A group that fades is painted at full opacity onto a copy of what lies behind it, and that copy is blended over the
// original. The usual way, a transparent layer, needs premultiplied alpha. A window's pixels can't be copied, so a
// frame with such a group is painted into a render target first.
class FramePainter {
 public:
  explicit FramePainter(SDL_Renderer* target) : renderer(target) {}

  void Paint(const DrawList& frame);
  void ReleaseTargets() { targets.clear(); }

 private:
  using Commands = std::span<const DrawList::Command>;

  // Paints into the current render target, which is the one of this depth if the frame uses targets.
  void Paint(Commands commands, size_t depth, float opacity);
  void PaintFade(const DrawList::Fade& fade, Commands content, size_t depth, float opacity);
  void PaintSprite(const DrawList::Sprite& sprite, SDL_Texture* texture, float opacity);
  void CopyTarget(SDL_Texture* from, SDL_Texture* to, const SDL_Rect& area, float opacity);
  SDL_Texture* TargetAt(size_t depth);  // null if the renderer can't create it

  SDL_Renderer* renderer;
  std::vector<TexturePtr> targets;  // as large as the window: one for the frame, and one for each level of fades
  SDL_Point size{};
};

}  // namespace Engine
