/*
 * Packs named assets into one string and unpacks them again. Encode writes the index and the bytes
 * in the order of the same sorted map, and Decode cuts the bytes apart by walking the index in the
 * order it is stored.
 */
#include "engine/assets/AssetBundle.h"

#include <boost/crc.hpp>
#include <utility>
#include <vector>

#include "engine/data/Record.h"

namespace Engine {

namespace {

using Index = std::vector<std::pair<std::string, std::size_t>>;

}  // namespace

std::optional<std::string_view> AssetBundle::Read(std::string_view name) const {
  const auto found = contents.find(name);
  if (found == contents.end()) return std::nullopt;
  return found->second;
}

// An asset "a" with the bytes "xy" becomes {"a":2}, a line break and xy. JSON escapes line breaks
// within names, so the first one in the file ends the index.
std::string AssetBundle::Encode() const {
  Index index;
  for (const auto& [name, asset] : contents) index.emplace_back(name, asset.size());
  std::string bytes = ToJson(index) + "\n";
  for (const auto& [name, asset] : contents) bytes += asset;
  return bytes;
}

std::expected<BundlePtr, std::string> AssetBundle::Decode(std::string_view bytes) try {
  const std::size_t indexEnd = bytes.find('\n');
  if (indexEnd == std::string_view::npos) return std::unexpected("The bundle has no index");
  std::string_view rest = bytes.substr(indexEnd + 1);
  Contents assets;
  for (const auto& [name, size] : FromJson<Index>(bytes.substr(0, indexEnd))) {
    // Comparing with what is left, instead of adding up sizes, means that huge sizes can't
    // overflow a sum.
    if (size > rest.size()) return std::unexpected("The bundle is shorter than its index says");
    // If a name comes twice, the first asset is kept, but the bytes of the second are still
    // skipped.
    assets.emplace(name, rest.substr(0, size));
    rest.remove_prefix(size);
  }
  if (!rest.empty()) return std::unexpected("The bundle is longer than its index says");
  return std::make_shared<const AssetBundle>(std::move(assets));
} catch (const JsonError& error) {
  return std::unexpected(std::string("The bundle's index is broken: ") + error.what());
}

std::uint32_t AssetBundle::Checksum(std::string_view bytes) {
  boost::crc_32_type crc;
  crc.process_bytes(bytes.data(), bytes.size());
  return crc.checksum();
}

}  // namespace Engine
