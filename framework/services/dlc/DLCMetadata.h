#pragma once

#include <boost/describe/class.hpp>
#include <cstdint>
#include <filesystem>
#include <optional>
#include <string>
#include <string_view>

#include "framework/KvKit.h"

namespace KvKit {

// Describes one bundle. The members have the names that they have in the content API's responses and in files.
struct DLCMetadata {
  std::string dlc_name;  // the name and the variant
  std::string url;       // from the server, an address; on the device, a path inside the local folder
  std::string content_type;
  std::string content_id;     // the bundle's version: a 128-bit hash in hexadecimal digits
  std::int64_t dlc_size = 0;  // for analytics
  std::int64_t raw_size = 0;  // of the bundle, in kilobytes
  std::string integrity;      // the bundle's CRC-32, as a decimal number
  std::string integrity_algorithm;

  // Returns nothing unless the text is valid metadata.
  static std::optional<DLCMetadata> Parse(std::string_view json);
  // Whether every member is set and well-formed, and the name can be that of a file.
  bool IsValid() const;
  std::optional<std::uint32_t> Checksum() const;
  std::string ToString() const;

  // The metadata cache is the store's folder in the app's data.
  void PersistInDataPath() const;
  void DeleteFromDataPath() const;
};
BOOST_DESCRIBE_STRUCT(DLCMetadata, (),
                      (dlc_name, url, content_type, content_id, dlc_size, raw_size, integrity, integrity_algorithm))

// The metadata file of a content, by its name and variant, in the store's subfolder of `root`. Empty when the name
// would lead out of that subfolder.
std::filesystem::path MetadataFile(const std::filesystem::path& root, const std::string& name);
// The path of a file inside the folder. Empty when it would lie outside.
std::filesystem::path FileInside(const std::filesystem::path& folder, const std::string& relativePath);

}  // namespace KvKit
