#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

namespace Engine {

// A picture of the game, shared by all who show it. One without pixels has no file: the screen draws it from its key,
// always the same way, so that the same item looks the same everywhere.
struct Picture {
  std::string Key;
  int Width = 256;
  int Height = 256;
  std::vector<std::uint8_t> Rgba;  // rows from the top; empty: drawn from the key
};

using PicturePtr = std::shared_ptr<const Picture>;

}  // namespace Engine
