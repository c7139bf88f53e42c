#pragma once

#include <SDL.h>
#include <span>
#include <variant>
#include <vector>

#include "engine/screen/Textures.h"

namespace Engine {

// The drawing commands of one frame, in pixels, from back to front. The list keeps a hash of them, so that a frame
// that equals the last one needn't be painted: a still screen costs next to nothing.
class DrawList {
 public:
  // Copies a part of a texture. Without a texture it fills its bounds with the tint.
  struct Sprite {
    const Texture* texture = nullptr;
    SDL_Rect part{};
    SDL_FRect bounds{};
    double angle = 0;  // clockwise
    bool isMirrored = false;
    bool isBlended = false;  // also at the tint's full opacity
    SDL_Color tint{};
    SDL_Rect mask{};
  };
  // Shows the next `count` commands as one translucent picture.
  struct Fade {
    Uint8 opacity = 255;
    size_t count = 0;
    SDL_Rect area{};  // they paint nothing outside it
  };
  using Command = std::variant<Sprite, Fade>;

  void Begin(int width, int height);
  void Add(const Sprite& sprite);
  // The commands between these two fade together. Fades may be nested.
  void BeginFade(Uint8 opacity);
  void EndFade();
  void End();

  std::span<const Command> Commands() const { return commands; }
  SDL_Point Size() const { return size; }

  // Whether the frame differs from the last one. The hash holds the addresses of textures, so call Invalidate after
  // destroying a texture of the last frame.
  bool IsNew() const { return !hasLastHash || hash.Value() != lastHash; }
  // Makes the next frame count as new.
  void Invalidate() { hasLastHash = false; }

 private:
  std::vector<Command> commands;
  std::vector<size_t> openFades;  // indices of commands
  SDL_Point size{};
  StyleHash hash;
  std::uint64_t lastHash = 0;
  bool hasLastHash = false;
};

}  // namespace Engine
