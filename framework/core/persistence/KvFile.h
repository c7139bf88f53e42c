#pragma once

#include <filesystem>

#include "framework/KvKit.h"

namespace KvKit {

// Files that belong to the store which the app came from.
class KvFile {
 public:
  // The file's path in the store's folder ("google/...") of the app's data. The folder is there when this returns.
  static std::filesystem::path GetPersistentFilePath(const std::filesystem::path& fileName);
};

}  // namespace KvKit
