/*
 * Keeps painted pictures under the hash of their style, as a Raster for the software renderer and
 * as an SDL texture otherwise. Add stores a new one, lookups stamp it with the current frame, and
 * EndFrame frees by that stamp: first the transients, then, above maxBytes, the oldest. `bytes`
 * has to follow each insertion and removal.
 */
#include "engine/screen/Textures.h"

#include <algorithm>
#include <fmt/format.h>
#include <vector>

#include "engine/core/Console.h"

namespace Engine {
namespace {

size_t SizeOf(const Texture& texture) { return size_t(texture.width) * size_t(texture.height) * 4; }

}  // namespace

StyleHash& StyleHash::Add(std::string_view text) {
  // The length goes in first, so that "ab", "c" and "a", "bc" are mixed differently. The last part
  // is padded with zeros.
  Mix(text.size());
  while (!text.empty()) {
    std::uint64_t bits = 0;
    const size_t part = std::min(text.size(), sizeof bits);
    __builtin_memcpy(&bits, text.data(), part);
    Mix(bits);
    text.remove_prefix(part);
  }
  return *this;
}

bool IsSoftware(SDL_Renderer* renderer) {
  SDL_RendererInfo info{};
  return SDL_GetRendererInfo(renderer, &info) == 0 && info.flags & SDL_RENDERER_SOFTWARE;
}

Texture& Textures::Add(std::uint64_t hash, Pixels pixels) {
  Texture texture{.width = pixels.width, .height = pixels.height, .isOpaque = pixels.IsOpaque()};
  if (isSoftware) {
    texture.raster = Raster(pixels);
  } else {
    pixels.SpreadColors();
    texture.handle = Upload(pixels);
  }
  bytes += SizeOf(texture);
  // A texture whose upload failed is stored too, so the next frame finds it and neither paints the
  // picture nor logs the error again.
  return textures.emplace(hash, std::move(texture)).first->second;
}

TexturePtr Textures::Upload(const Pixels& pixels) const {
  const std::unique_ptr<SDL_Surface, decltype(&SDL_FreeSurface)> source(
      SDL_CreateRGBSurfaceWithFormatFrom(const_cast<std::uint8_t*>(pixels.rgba.data()), pixels.width, pixels.height, 32,
                                         pixels.width * 4, SDL_PIXELFORMAT_RGBA32),
      &SDL_FreeSurface);
  TexturePtr handle(source ? SDL_CreateTextureFromSurface(renderer, source.get()) : nullptr);
  if (handle)
    SDL_SetTextureScaleMode(handle.get(), SDL_ScaleModeLinear);
  else
    LogError(
        fmt::format("A picture of {} x {} pixels can't be shown: {}", pixels.width, pixels.height, SDL_GetError()));
  return handle;
}

void Textures::EvictUnused() {
  std::erase_if(textures, [this](const auto& entry) { return entry.second.lastUsed != frame; });
  bytes = 0;
  for (const auto& [hash, texture] : textures) bytes += SizeOf(texture);
}

void Textures::EvictTransients() {
  std::erase_if(transients, [this](std::uint64_t hash) {
    const auto found = textures.find(hash);
    if (found == textures.end()) return true;
    if (found->second.lastUsed == frame) return false;
    bytes -= SizeOf(found->second);
    textures.erase(found);
    return true;
  });
}

void Textures::EndFrame() {
  // This must come before ++frame, since it compares the stamps with the frame that is ending.
  EvictTransients();
  ++frame;
  if (bytes <= maxBytes) return;
  std::vector<std::pair<unsigned, std::uint64_t>> byAge;
  // When frame 7 ends, `frame` is already 8: a stamp of 7 stays, and one of 6 may go.
  for (const auto& [hash, texture] : textures)
    if (texture.lastUsed + 1 < frame) byAge.emplace_back(texture.lastUsed, hash);
  std::ranges::sort(byAge);
  for (const auto& [age, hash] : byAge) {
    // Stopping at 144 of the 192 MiB leaves room, so that the next new texture doesn't start
    // another eviction.
    if (bytes <= maxBytes / 4 * 3) break;
    const auto oldest = textures.find(hash);
    bytes -= SizeOf(oldest->second);
    textures.erase(oldest);
  }
}

void Textures::Clear() {
  // Keys may stay behind in `transients`; EvictTransients drops those that it no longer finds.
  textures.clear();
  bytes = 0;
}

}  // namespace Engine
