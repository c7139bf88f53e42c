#pragma once

#include <filesystem>

#include "framework/KvKit.h"

namespace KvKit {

// Paths of files that are kept separately for each app store.
class KvFile {
 public:
  // The file's path in the store's folder ("google/...") of the app's data. Creates the folder.
  static std::filesystem::path GetPersistentFilePath(const std::filesystem::path& fileName);
};

}  // namespace KvKit
