/*
 * Turns PNG files into pictures and back through libpng's simplified API, and fetches pictures
 * over HTTP. Reading takes two steps: the first reads the header, so that a large picture is
 * refused before its buffer exists, and the second fills the buffer. Decoding reports a failure as
 * text, EncodePng as an empty string.
 */
#include "engine/assets/Png.h"

#include <png.h>

#include "engine/core/Runtime.h"
#include "engine/net/Http.h"

namespace Engine {

namespace {

constexpr unsigned LargestSide = 4096;

// The destructor releases libpng's state, also when decoding returns early.
struct Image : png_image {
  Image() : png_image{} { version = PNG_IMAGE_VERSION; }
  ~Image() { png_image_free(this); }
};

}  // namespace

std::expected<Picture, std::string> DecodePng(std::string_view bytes) {
  Image image;
  if (!png_image_begin_read_from_memory(&image, bytes.data(), bytes.size()))
    return std::unexpected(std::string("Not a PNG picture: ") + image.message);
  if (image.width > LargestSide || image.height > LargestSide)
    return std::unexpected("A picture of " + std::to_string(image.width) + " x " + std::to_string(image.height) +
                           " pixels is too large");
  image.format = PNG_FORMAT_RGBA;
  Picture picture{.Width = static_cast<int>(image.width), .Height = static_cast<int>(image.height)};
  // The macro derives the size from the format, which must be set first. RGBA has 4 bytes a pixel,
  // so 256 x 256 pixels take 262,144 bytes.
  picture.Rgba.resize(PNG_IMAGE_SIZE(image));
  if (!png_image_finish_read(&image, nullptr, picture.Rgba.data(), 0, nullptr))
    return std::unexpected(std::string("A broken PNG picture: ") + image.message);
  return picture;
}

std::string EncodePng(const Picture& picture) {
  Image image;
  image.width = static_cast<unsigned>(picture.Width);
  image.height = static_cast<unsigned>(picture.Height);
  image.format = PNG_FORMAT_RGBA;
  png_alloc_size_t size = PNG_IMAGE_PNG_SIZE_MAX(image);
  std::string file(size, '\0');
  if (!png_image_write_to_memory(&image, file.data(), &size, 0, picture.Rgba.data(), 0, nullptr)) return {};
  // The buffer was allocated for the worst case; size now holds the bytes written.
  file.resize(size);
  return file;
}

Task<std::expected<PicturePtr, std::string>> DownloadPicture(std::string address) {
  const HttpResponse answer = co_await System<IHttp>().Send({.Url = address, .Timeout = 30});
  if (!answer.HasSucceeded()) co_return std::unexpected(answer.Error);
  auto picture = DecodePng(answer.Body);
  if (!picture) co_return std::unexpected(picture.error());
  picture->Key = address;
  co_return std::make_shared<const Picture>(std::move(*picture));
}

}  // namespace Engine
