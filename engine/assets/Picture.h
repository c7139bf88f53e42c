#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

namespace Engine {

// An immutable picture, shared by all widgets that show it. A picture without pixels has no file: it is drawn from its
// key, at the size at which it is shown.
struct Picture {
  std::string Key;
  int Width = 256;
  int Height = 256;
  std::vector<std::uint8_t> Rgba;  // rows from the top; empty: drawn from the key
};

using PicturePtr = std::shared_ptr<const Picture>;

}  // namespace Engine
