#include "engine/screen/DrawList.h"

namespace Engine {

void DrawList::Begin(int width, int height) {
  commands.clear();
  hash = StyleHash().Add(width).Add(height);
}

void DrawList::Add(const Command& command) {
  const auto& [texture, part, bounds, angle, isMirrored, isBlended, tint, mask] = command;
  hash.Add(reinterpret_cast<std::uintptr_t>(texture)).Add(angle).Add(isMirrored).Add(isBlended);
  hash.Add(part.x).Add(part.y).Add(part.w).Add(part.h);
  hash.Add(bounds.x).Add(bounds.y).Add(bounds.w).Add(bounds.h);
  hash.Add(tint.r).Add(tint.g).Add(tint.b).Add(tint.a);
  hash.Add(mask.x).Add(mask.y).Add(mask.w).Add(mask.h);
  commands.push_back(command);
}

void DrawList::Paint(SDL_Renderer* renderer) const {
  SDL_RenderSetClipRect(renderer, nullptr);
  SDL_SetRenderDrawColor(renderer, 0x16, 0x0C, 0x18, 255);
  SDL_RenderClear(renderer);
  for (const Command& command : commands) {
    SDL_RenderSetClipRect(renderer, &command.mask);
    SDL_SetTextureAlphaMod(command.texture, command.tint.a);
    SDL_SetTextureColorMod(command.texture, command.tint.r, command.tint.g, command.tint.b);
    SDL_SetTextureBlendMode(command.texture, command.isBlended ? SDL_BLENDMODE_BLEND : SDL_BLENDMODE_NONE);
    SDL_RenderCopyExF(renderer, command.texture, &command.part, &command.bounds, command.angle, nullptr,
                      command.isMirrored ? SDL_FLIP_VERTICAL : SDL_FLIP_NONE);
  }
  SDL_RenderFlush(renderer);
}

void DrawList::End() {
  lastHash = hash.Value();
  isKnown = true;
}

}  // namespace Engine
