#pragma once

#include <SDL.h>
#include <vector>

#include "engine/screen/Textures.h"

namespace Engine {

// What a frame is made of: textures, each copied to its place. It is painted only when it differs from the last one,
// so that a screen on which nothing moves costs next to nothing.
class DrawList {
 public:
  struct Command {
    SDL_Texture* texture;
    SDL_Rect part;
    SDL_FRect bounds;
    double angle;  // clockwise
    bool isMirrored;
    bool isBlended;
    SDL_Color tint;
    SDL_Rect mask;
  };

  void Begin(int width, int height);
  void Add(const Command& command);
  // Whether the frame differs from the one before it. A texture of that one must not have been destroyed.
  bool IsNew() const { return !isKnown || hash.Value() != lastHash; }
  void Paint(SDL_Renderer* renderer) const;
  void End();
  // What was painted is lost.
  void Forget() { isKnown = false; }

 private:
  std::vector<Command> commands;
  StyleHash hash;
  std::uint64_t lastHash = 0;
  bool isKnown = false;
};

}  // namespace Engine
