/*
 * Records a frame's commands in one flat list and hashes them as they come. A fade is entered
 * before its content, and EndFade fills in how many commands it covers and where they paint. IsNew
 * has to be asked before End, which makes the current hash the last one.
 */
#include "engine/screen/DrawList.h"

#include <cmath>

namespace Engine {
namespace {

// A rectangle that holds all pixels of the sprite, however it is rotated.
SDL_Rect AreaOf(const DrawList::Sprite& sprite) {
  const SDL_FRect& bounds = sprite.bounds;
  // A rotated sprite stays within a square as wide as its diagonal around the same centre: 30 by
  // 40 pixels need 50, plus 4 to spare.
  const float diagonal = std::hypot(bounds.w, bounds.h) + 4;
  const float width = sprite.angle == 0 ? bounds.w : diagonal, height = sprite.angle == 0 ? bounds.h : diagonal;
  const SDL_Rect around{int(bounds.x + (bounds.w - width) / 2) - 1, int(bounds.y + (bounds.h - height) / 2) - 1,
                        int(width) + 3, int(height) + 3};
  SDL_Rect area{};
  return SDL_IntersectRect(&around, &sprite.mask, &area) ? area : SDL_Rect{};
}

SDL_Rect AreaOf(std::span<const DrawList::Command> commands) {
  // SDL_UnionRect ignores empty rectangles, so this start doesn't draw the origin into the area.
  // Nested fades are skipped, as their sprites are in the span themselves.
  SDL_Rect all{};
  for (const DrawList::Command& command : commands)
    if (const auto* sprite = std::get_if<DrawList::Sprite>(&command)) {
      const SDL_Rect area = AreaOf(*sprite);
      SDL_UnionRect(&all, &area, &all);
    }
  return all;
}

}  // namespace

void DrawList::Begin(int width, int height) {
  commands.clear();
  openFades.clear();
  size = {width, height};
  hash = StyleHash().Add(width).Add(height);
}

void DrawList::Add(const Sprite& sprite) {
  const auto& [texture, part, bounds, angle, isMirrored, isBlended, tint, mask] = sprite;
  hash.Add(reinterpret_cast<std::uintptr_t>(texture)).Add(angle).Add(isMirrored).Add(isBlended);
  hash.Add(part.x).Add(part.y).Add(part.w).Add(part.h);
  hash.Add(bounds.x).Add(bounds.y).Add(bounds.w).Add(bounds.h);
  hash.Add(tint.r).Add(tint.g).Add(tint.b).Add(tint.a);
  hash.Add(mask.x).Add(mask.y).Add(mask.w).Add(mask.h);
  commands.emplace_back(sprite);
}

void DrawList::BeginFade(Uint8 opacity) {
  hash.Add('(').Add(opacity);
  // An index stays valid when the vector grows, unlike a pointer.
  openFades.push_back(commands.size());
  commands.emplace_back(Fade{.opacity = opacity});
}

void DrawList::EndFade() {
  hash.Add(')');
  const size_t index = openFades.back();
  openFades.pop_back();
  const auto content = Commands().subspan(index + 1);
  Fade& fade = std::get<Fade>(commands[index]);
  // Nested commands count as well: for a fade, a sprite, an inner fade and its sprite, the outer
  // count is 3 and the inner one 1.
  fade.count = content.size();
  fade.area = AreaOf(content);
}

void DrawList::End() {
  lastHash = hash.Value();
  hasLastHash = true;
}

}  // namespace Engine
