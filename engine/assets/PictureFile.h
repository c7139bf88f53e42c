#pragma once

#include <expected>
#include <string>
#include <string_view>

#include "engine/assets/Picture.h"
#include "engine/core/Task.h"

namespace Engine {

// Decodes a PNG or JPEG file, which may be untrusted. A file that is corrupt, or larger than 4096 pixels on a side,
// gives an error message; the size is checked before memory is allocated.
std::expected<Picture, std::string> DecodePicture(std::string_view bytes);

// Returns the bytes of a PNG file. The picture must have pixels.
std::string EncodePng(const Picture& picture);

// Downloads and decodes a picture. The address becomes the picture's key.
Task<std::expected<PicturePtr, std::string>> DownloadPicture(std::string address);

}  // namespace Engine
