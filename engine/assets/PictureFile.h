#pragma once

#include <expected>
#include <string>
#include <string_view>

#include "engine/assets/Picture.h"
#include "engine/core/Task.h"

namespace Engine {

// A picture from a PNG or JPEG file, perhaps of somebody else's server. One that is broken, or larger than 4096 pixels
// on a side, is refused before memory is taken for it; the text says why.
std::expected<Picture, std::string> DecodePicture(std::string_view bytes);

// The file of a picture that has pixels.
std::string EncodePng(const Picture& picture);

// Fetches a picture from an address, which becomes its key.
Task<std::expected<PicturePtr, std::string>> DownloadPicture(std::string address);

}  // namespace Engine
