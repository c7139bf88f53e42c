#pragma once

#include <cstdint>
#include <unordered_map>

#include "engine/assets/Picture.h"
#include "engine/screen/Textures.h"

namespace Engine {

// The pictures of quads before they are warped. A quad changes its shape whenever the camera moves, so its picture is
// kept in memory, in full size and in the reduced sizes that its shapes have needed.
class QuadSources {
 public:
  // The picture as drawn at `drawn` pixels, reduced along each axis to less than twice `shown`. `id` identifies it.
  const Pixels& Get(const Picture& picture, StyleHash id, Vector2 drawn, Vector2 shown);

 private:
  static constexpr size_t maxEntries = 32;

  std::unordered_map<std::uint64_t, Pixels> sources;
};

}  // namespace Engine
