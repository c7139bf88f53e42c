/*
 * Replays a flat list of sprites and fades through the SDL renderer. A fade stands before the
 * commands it covers and says how many they are, so painting recurses over spans of the list.
 * Depth picks the render target, and opacity is multiplied on the way down. Only a fade over more
 * than one command gets a layer; any other passes its opacity on to its content.
 */
#include "engine/screen/FramePainter.h"

#include <algorithm>
#include <cmath>

namespace Engine {
namespace {

// A single sprite overlaps nothing, so it fades by its own opacity.
bool NeedsTarget(const DrawList::Command& command) {
  const auto* fade = std::get_if<DrawList::Fade>(&command);
  return fade && fade->count > 1;
}

SDL_BlendMode BlendMode(bool isBlended) { return isBlended ? SDL_BLENDMODE_BLEND : SDL_BLENDMODE_NONE; }

}  // namespace

void FramePainter::Paint(const DrawList& frame) {
  // Targets are created in the current size, so they are dropped before a new size is taken over.
  if (frame.Size().x != size.x || frame.Size().y != size.y) ReleaseTargets();
  size = frame.Size();
  SDL_Texture* target = std::ranges::any_of(frame.Commands(), NeedsTarget) ? TargetAt(0) : nullptr;
  SDL_SetRenderTarget(renderer, target);
  SDL_RenderSetClipRect(renderer, nullptr);
  SDL_SetRenderDrawColor(renderer, 0x16, 0x0C, 0x18, 255);
  SDL_RenderClear(renderer);
  Paint(frame.Commands(), 0, 1);
  if (target) CopyTarget(target, nullptr, {0, 0, size.x, size.y}, 1);
  SDL_RenderFlush(renderer);
}

void FramePainter::Paint(Commands commands, size_t depth, float opacity) {
  for (size_t i = 0; i < commands.size(); ++i) {
    if (const auto* fade = std::get_if<DrawList::Fade>(&commands[i])) {
      PaintFade(*fade, commands.subspan(i + 1, fade->count), depth, opacity * float(fade->opacity) / 255);
      // Skips what PaintFade has painted: a fade at index 5 with a count of 3 continues at 9.
      i += fade->count;
    } else {
      const auto& sprite = std::get<DrawList::Sprite>(commands[i]);
      PaintSprite(sprite, sprite.texture ? sprite.texture->handle.get() : nullptr, opacity);
    }
  }
}

void FramePainter::PaintFade(const DrawList::Fade& fade, Commands content, size_t depth, float opacity) {
  SDL_Texture* behind = SDL_GetRenderTarget(renderer);
  SDL_Texture* layer = behind && NeedsTarget(fade) ? TargetAt(depth + 1) : nullptr;
  // Without a layer the sprites fade one by one, and those that overlap show through each other.
  if (!layer) return Paint(content, depth, opacity);
  // Only the fade's area is copied in and out, so what its content paints outside is lost.
  CopyTarget(behind, layer, fade.area, 1);
  Paint(content, depth + 1, 1);
  CopyTarget(layer, behind, fade.area, opacity);
}

void FramePainter::PaintSprite(const DrawList::Sprite& sprite, SDL_Texture* texture, float opacity) {
  const auto& [picture, part, bounds, angle, isMirrored, isBlended, tint, mask] = sprite;
  if (SDL_RectEmpty(&mask)) return;
  const auto alpha = Uint8(std::lround(float(tint.a) * opacity));
  // A copy without blending would ignore alpha, so even an opaque sprite blends once it fades.
  const SDL_BlendMode mode = BlendMode(isBlended || alpha < 255);
  SDL_RenderSetClipRect(renderer, &mask);
  if (!texture) {
    SDL_SetRenderDrawColor(renderer, tint.r, tint.g, tint.b, alpha);
    SDL_SetRenderDrawBlendMode(renderer, mode);
    SDL_RenderFillRectF(renderer, &bounds);
    return;
  }
  SDL_SetTextureAlphaMod(texture, alpha);
  SDL_SetTextureColorMod(texture, tint.r, tint.g, tint.b);
  SDL_SetTextureBlendMode(texture, mode);
  SDL_RenderCopyExF(renderer, texture, &part, &bounds, angle, nullptr, isMirrored ? SDL_FLIP_VERTICAL : SDL_FLIP_NONE);
}

// Leaves `to` as the current render target.
void FramePainter::CopyTarget(SDL_Texture* from, SDL_Texture* to, const SDL_Rect& area, float opacity) {
  SDL_SetRenderTarget(renderer, to);
  const SDL_FRect bounds{float(area.x), float(area.y), float(area.w), float(area.h)};
  PaintSprite({.part = area, .bounds = bounds, .tint = {255, 255, 255, 255}, .mask = area}, from, opacity);
}

SDL_Texture* FramePainter::TargetAt(size_t depth) {
  // A failed creation is stored as null, and isn't tried again until the targets are released.
  while (targets.size() <= depth)
    targets.emplace_back(SDL_CreateTexture(renderer, SDL_PIXELFORMAT_RGB888, SDL_TEXTUREACCESS_TARGET, size.x, size.y));
  return targets[depth].get();
}

}  // namespace Engine
