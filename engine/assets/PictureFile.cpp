/*
 * Converts picture files to RGBA pixels and back, through libpng's simplified API and TurboJPEG.
 * DecodePicture chooses a decoder by the first bytes. Both decoders read the header, let Prepare
 * check the size and allocate the pixels, and only then decode into them. DownloadPicture passes
 * the body of a reply through the same path.
 */
#include "engine/assets/PictureFile.h"

#include <memory>
#include <png.h>
#include <turbojpeg.h>

#include "engine/core/Runtime.h"
#include "engine/data/Format.h"
#include "engine/net/Http.h"

namespace Engine {

namespace {

constexpr unsigned LargestSide = 4096;

using Decoded = std::expected<Picture, std::string>;

// Allocates the pixels, unless the picture is too large.
Decoded Prepare(unsigned width, unsigned height) {
  if (width == 0 || height == 0 || width > LargestSide || height > LargestSide)
    return std::unexpected(Format("A picture of {0} x {1} pixels is refused", width, height));
  Picture picture{.Width = static_cast<int>(width), .Height = static_cast<int>(height)};
  // Four bytes for each pixel, multiplied as size_t: the largest picture, 4096 x 4096, takes
  // 67,108,864 bytes.
  picture.Rgba.resize(std::size_t{4} * width * height);
  return picture;
}

// Frees libpng's state on every return path. libpng expects the structure to be zero except for
// the version when reading begins.
struct PngImage : png_image {
  PngImage() : png_image{} { version = PNG_IMAGE_VERSION; }
  ~PngImage() { png_image_free(this); }
};

Decoded DecodePng(std::string_view bytes) {
  PngImage image;
  if (!png_image_begin_read_from_memory(&image, bytes.data(), bytes.size()))
    return std::unexpected(std::string("Not a picture: ") + image.message);
  // Reading the header fills in the file's own format, so this must come after it, and before the
  // final read, which converts to RGBA.
  image.format = PNG_FORMAT_RGBA;
  Decoded picture = Prepare(image.width, image.height);
  if (picture && !png_image_finish_read(&image, nullptr, picture->Rgba.data(), 0, nullptr))
    return std::unexpected(std::string("A broken picture: ") + image.message);
  return picture;
}

Decoded DecodeJpeg(std::string_view bytes) {
  const std::unique_ptr<void, decltype(&tjDestroy)> reader(tjInitDecompress(), tjDestroy);
  const auto* data = reinterpret_cast<const unsigned char*>(bytes.data());
  int width = 0, height = 0, sampling = 0, colours = 0;
  if (tjDecompressHeader3(reader.get(), data, bytes.size(), &width, &height, &sampling, &colours) != 0)
    return std::unexpected(std::string("Not a picture: ") + tjGetErrorStr2(reader.get()));
  Decoded picture = Prepare(static_cast<unsigned>(width), static_cast<unsigned>(height));
  // A pitch of 0 means rows without padding, as Prepare allocates them. The flags turn an
  // excessive number of progressive scans, and any warning about corrupt data, into an error
  // instead of a partly decoded picture.
  if (picture && tjDecompress2(reader.get(), data, bytes.size(), picture->Rgba.data(), width, 0, height, TJPF_RGBA,
                               TJFLAG_LIMITSCANS | TJFLAG_STOPONWARNING) != 0)
    return std::unexpected(std::string("A broken picture: ") + tjGetErrorStr2(reader.get()));
  return picture;
}

}  // namespace

Decoded DecodePicture(std::string_view bytes) {
  // Each JPEG file starts with these two bytes. Everything else goes to libpng, which rejects what
  // isn't a PNG file.
  return bytes.starts_with("\xFF\xD8") ? DecodeJpeg(bytes) : DecodePng(bytes);
}

std::string EncodePng(const Picture& picture) {
  PngImage image;
  image.width = static_cast<unsigned>(picture.Width);
  image.height = static_cast<unsigned>(picture.Height);
  image.format = PNG_FORMAT_RGBA;
  image.flags = PNG_IMAGE_FLAG_FAST;  // a larger file, but pictures are encoded within a frame
  // An upper limit for the file's size. Writing replaces it with the real size, to which the
  // string is then cut. A failure gives an empty string.
  png_alloc_size_t size = PNG_IMAGE_PNG_SIZE_MAX(image);
  std::string file(size, '\0');
  if (!png_image_write_to_memory(&image, file.data(), &size, 0, picture.Rgba.data(), 0, nullptr)) return {};
  file.resize(size);
  return file;
}

Task<std::expected<PicturePtr, std::string>> DownloadPicture(std::string address) {
  const HttpResponse response = co_await System<IHttp>().Send({.Url = address, .Timeout = 30});
  if (!response.HasSucceeded()) co_return std::unexpected(response.Error);
  auto picture = DecodePicture(response.Body);
  if (!picture) co_return std::unexpected(picture.error());
  // The address wasn't moved into the request, because it is needed here after the wait.
  picture->Key = address;
  co_return std::make_shared<const Picture>(std::move(*picture));
}

}  // namespace Engine
