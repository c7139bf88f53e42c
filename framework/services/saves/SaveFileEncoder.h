#pragma once

#include <string>
#include <string_view>

#include "framework/core/logging/KvException.h"
#include "framework/services/saves/SaveFile.h"

namespace KvKit {

// The bytes are not an archive, or its header contradicts itself.
class SaveFormatException : public KvException {
 public:
  explicit SaveFormatException(const std::string& message, std::exception_ptr inner = nullptr)
      : KvException(message, KvStatusCode::ERROR_OPERATION, std::move(inner)) {}
};

// Converts between a save and its archive. An archive is the header as compact JSON, followed directly by the bytes of
// all files. It is neither compressed nor encrypted. Its paths are relative to the app's data folder, so it can be
// restored on another device.
class SaveFileEncoder {
 public:
  static constexpr int ArchiveVersion = 2;

  // Makes the paths of the given save relative, so a save can be encoded only once. Throws std::invalid_argument, and
  // changes nothing, if the save is incomplete or has a file outside the data folder.
  static std::string Encode(SaveFile& saveFile);

  // The archive may come from anywhere. Throws SaveFormatException for a malformed header, std::invalid_argument for a
  // missing list or a path that is repeated or leaves the data folder, and std::runtime_error if the length is wrong.
  // Versions are not checked: see ISaveArchive.
  static SaveFile Decode(std::string_view saveFileContents);
};

}  // namespace KvKit
