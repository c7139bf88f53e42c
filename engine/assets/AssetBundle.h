#pragma once

#include <cstdint>
#include <expected>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

namespace Engine {

class AssetBundle;
using BundlePtr = std::shared_ptr<const AssetBundle>;

// Several assets in one file, for content that isn't installed with the game. BundleLoader.h loads and downloads them.
//
//   if (const auto png = bundle->Read("Cities/harbour.png")) picture = DecodePicture(*png);
//
// The file's first line is a JSON object with the size of each asset by its name. The assets' bytes follow, in that
// order. Names are only keys: they never become paths.
class AssetBundle {
 public:
  using Contents = std::map<std::string, std::string, std::less<>>;  // bytes by name

  explicit AssetBundle(Contents itsContents) : contents(std::move(itsContents)) {}

  // The bytes stay valid as long as the bundle.
  std::optional<std::string_view> Read(std::string_view name) const;

  // The bytes of the bundle's file, and back. Those given to Decode may be untrusted.
  std::string Encode() const;
  static std::expected<BundlePtr, std::string> Decode(std::string_view bytes);

  // The CRC-32 of a bundle's file.
  static std::uint32_t Checksum(std::string_view bytes);

 private:
  Contents contents;
};

}  // namespace Engine
