/*
 * Turns a list of sprites and fades into pixels in main memory, then copies them to the renderer
 * through one streaming texture. The commands are walked recursively, because a fade applies to
 * those that follow it and may contain further fades. Opacity is handed down until a sprite or a
 * faded group uses it up.
 */
#include "engine/screen/SoftwarePainter.h"

#include <cmath>

namespace Engine {
namespace {

PixelArea ToArea(const SDL_Rect& rect) { return {rect.x, rect.y, rect.x + rect.w, rect.y + rect.h}; }

}  // namespace

void SoftwarePainter::Paint(const DrawList& list) {
  const auto [width, height] = list.Size();
  if (frame.Width() != width || frame.Height() != height) {
    frame = Raster(width, height);
    shown.reset(SDL_CreateTexture(renderer, SDL_PIXELFORMAT_RGB888, SDL_TEXTUREACCESS_STREAMING, width, height));
  }
  frame.Fill(frame.Area(), {0x16, 0x0C, 0x18, 255});
  Paint(list.Commands(), 1, 0);
  Show();
}

// A single sprite overlaps nothing, so it fades by its own opacity. A group is painted, and then fades back to what was
// there before.
void SoftwarePainter::Paint(Commands commands, float opacity, size_t depth) {
  for (size_t i = 0; i < commands.size(); ++i) {
    const auto* fade = std::get_if<DrawList::Fade>(&commands[i]);
    if (!fade) {
      PaintSprite(std::get<DrawList::Sprite>(commands[i]), opacity);
      continue;
    }
    // The count includes the commands of nested fades. In Fade(3), Sprite, Fade(1), Sprite the
    // content is all three that follow; the recursion handles the inner fade, and the loop skips
    // them.
    const Commands content = commands.subspan(i + 1, fade->count);
    const float shownOpacity = opacity * float(fade->opacity) / 255;
    i += fade->count;
    if (fade->count <= 1) {
      Paint(content, shownOpacity, depth);
      continue;
    }
    // Depth grows by one per nested group, so at most one copy is lacking here. Copies are kept
    // for later frames. The reference stays valid while deeper groups add theirs, because a deque
    // doesn't move its elements when it grows at the end.
    if (copies.size() == depth) copies.emplace_back();
    Raster& before = copies[depth];
    frame.CopyTo(before, ToArea(fade->area));
    // Painted at full opacity, since FadeBack applies the group's opacity to the whole: 0.5
    // becomes 128 of 255.
    Paint(content, 1, depth + 1);
    frame.FadeBack(before, ToArea(fade->area), Uint8(std::lround(shownOpacity * 255)));
  }
}

void SoftwarePainter::PaintSprite(const DrawList::Sprite& sprite, float opacity) {
  const auto& [texture, part, bounds, angle, isMirrored, isBlended, tint, mask] = sprite;
  const Raster::Tint faded{tint.r, tint.g, tint.b, Uint8(std::lround(float(tint.a) * opacity))};
  if (texture)
    return frame.Paint(texture->raster, {.part = ToArea(part),
                                         .x = bounds.x,
                                         .y = bounds.y,
                                         .width = bounds.w,
                                         .height = bounds.h,
                                         .angle = angle,
                                         .isMirrored = isMirrored,
                                         .isOpaque = !isBlended,
                                         .tint = faded,
                                         .mask = ToArea(mask)});
  const SDL_Rect filled{int(bounds.x), int(bounds.y), int(bounds.w), int(bounds.h)};
  SDL_Rect visible{};
  if (SDL_IntersectRect(&filled, &mask, &visible)) frame.Fill(ToArea(visible), faded);
}

void SoftwarePainter::Show() {
  SDL_SetRenderTarget(renderer, nullptr);
  SDL_RenderSetClipRect(renderer, nullptr);
  SDL_UpdateTexture(shown.get(), nullptr, frame.Row(0), frame.Width() * 4);
  SDL_RenderCopy(renderer, shown.get(), nullptr, nullptr);
  SDL_RenderFlush(renderer);
}

}  // namespace Engine
