#pragma once

#include <SDL.h>
#include <concepts>
#include <cstdint>
#include <memory>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "engine/drawing/Pixels.h"
#include "engine/drawing/Raster.h"

namespace Engine {

// A hash of everything that decides how something looks: the key of the texture cache.
class StyleHash {
 public:
  template <class T>
    requires std::is_arithmetic_v<T> || std::is_enum_v<T>
  StyleHash& Add(T value) {
    std::uint64_t bits = 0;
    __builtin_memcpy(&bits, &value, sizeof value);
    return Mix(bits);
  }
  StyleHash& Add(Color color) { return Add(color.r).Add(color.g).Add(color.b).Add(color.a); }
  StyleHash& Add(std::string_view text);

  std::uint64_t Value() const { return state; }

 private:
  StyleHash& Mix(std::uint64_t bits) {
    state = (state ^ bits) * 0x9E3779B97F4A7C15u;
    state ^= state >> 32;
    return *this;
  }
  std::uint64_t state = 0x243F6A8885A308D3u;
};

struct TextureDeleter {
  void operator()(SDL_Texture* texture) const { SDL_DestroyTexture(texture); }
};
using TexturePtr = std::unique_ptr<SDL_Texture, TextureDeleter>;

// Whether the renderer has no graphics card, so that the processor paints faster by itself: see SoftwarePainter.
bool IsSoftware(SDL_Renderer* renderer);

struct Texture {
  TexturePtr handle;  // for an accelerated renderer; null if SDL couldn't create it, and the error was logged
  Raster raster;      // for a software renderer
  int width = 0, height = 0;
  bool isOpaque = false;
  unsigned lastUsed = 0;

  bool IsEmpty() const { return !handle && raster.Width() == 0; }
};

// The texture cache. Above maxBytes it evicts the least recently used textures.
class Textures {
 public:
  explicit Textures(SDL_Renderer* target) : renderer(target), isSoftware(IsSoftware(target)) {}

  const Texture& Get(const StyleHash& hash, std::invocable auto draw) {
    const auto found = textures.find(hash.Value());
    Texture& texture = found != textures.end() ? found->second : Add(hash.Value(), draw());
    texture.lastUsed = frame;
    return texture;
  }

  // For a texture that is unlikely to be needed again: the first frame that doesn't use it frees it.
  const Texture& GetTransient(const StyleHash& hash, std::invocable auto draw) {
    if (!textures.contains(hash.Value())) transients.push_back(hash.Value());
    return Get(hash, draw);
  }

  // Frees the textures that this frame has not used.
  void EvictUnused();
  void EndFrame();
  void Clear();

  static constexpr size_t maxBytes = 192 << 20;

 private:
  Texture& Add(std::uint64_t hash, Pixels pixels);
  TexturePtr Upload(const Pixels& pixels) const;
  void EvictTransients();

  SDL_Renderer* renderer;
  bool isSoftware;
  std::unordered_map<std::uint64_t, Texture> textures;
  std::vector<std::uint64_t> transients;  // keys of `textures`
  size_t bytes = 0;
  unsigned frame = 1;
};

}  // namespace Engine
