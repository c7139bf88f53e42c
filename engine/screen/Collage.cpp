/*
 * Collects the textured pieces of a frame and paints them in the order they were added, so later
 * ones cover earlier ones. Along the way it hashes the frame's size and the pieces' fields, and
 * End keeps the result as the last look. Begin starts both the list and the hash anew.
 */
#include "engine/screen/Collage.h"

namespace Engine {

void Collage::Begin(int width, int height) {
  pieces.clear();
  look = LookHash().Add(width).Add(height);
}

void Collage::Add(const Piece& piece) {
  // What isn't added to the hash can change without changing the look, so a new field belongs in
  // it, too.
  const auto& [texture, part, place, angle, isMirrored, isBlended, tint, mask] = piece;
  look.Add(reinterpret_cast<std::uintptr_t>(texture)).Add(angle).Add(isMirrored).Add(isBlended);
  look.Add(part.x).Add(part.y).Add(part.w).Add(part.h);
  look.Add(place.x).Add(place.y).Add(place.w).Add(place.h);
  look.Add(tint.r).Add(tint.g).Add(tint.b).Add(tint.a);
  look.Add(mask.x).Add(mask.y).Add(mask.w).Add(mask.h);
  pieces.push_back(piece);
}

void Collage::Paint(SDL_Renderer* renderer) const {
  SDL_RenderSetClipRect(renderer, nullptr);
  SDL_SetRenderDrawColor(renderer, 0x16, 0x0C, 0x18, 255);
  SDL_RenderClear(renderer);
  for (const Piece& piece : pieces) {
    SDL_RenderSetClipRect(renderer, &piece.mask);
    // Tint and blend mode are stored in the texture, which several pieces may share, so each piece
    // sets them again.
    SDL_SetTextureAlphaMod(piece.texture, piece.tint.a);
    SDL_SetTextureColorMod(piece.texture, piece.tint.r, piece.tint.g, piece.tint.b);
    SDL_SetTextureBlendMode(piece.texture, piece.isBlended ? SDL_BLENDMODE_BLEND : SDL_BLENDMODE_NONE);
    SDL_RenderCopyExF(renderer, piece.texture, &piece.part, &piece.place, piece.angle, nullptr,
                      piece.isMirrored ? SDL_FLIP_VERTICAL : SDL_FLIP_NONE);
  }
  SDL_RenderFlush(renderer);
}

void Collage::End() {
  lastLook = look.Value();
  isKnown = true;
}

}  // namespace Engine
