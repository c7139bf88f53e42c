#pragma once

#include <expected>
#include <string>
#include <string_view>

#include "engine/assets/Picture.h"
#include "engine/core/Task.h"

namespace Engine {

// Pictures from files and from other people's servers. One that is broken, or larger than 4096 pixels on a side, is
// refused before memory is taken for it; the text says why.
std::expected<Picture, std::string> DecodePng(std::string_view bytes);

// The file of a picture that has pixels.
std::string EncodePng(const Picture& picture);

// Fetches a picture from an address, which becomes its key.
Task<std::expected<PicturePtr, std::string>> DownloadPicture(std::string address);

}  // namespace Engine
