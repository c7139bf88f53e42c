#pragma once

#include <expected>
#include <filesystem>
#include <string>

#include "engine/core/Task.h"
#include "engine/data/Files.h"
#include "framework/KvKit.h"

// Files that start as a copy of a default, such as one that is shipped with the app. A source that can't be read
// leaves the target as it is.
//
//   const auto rules = ReadCachedTextFile("Rules.json", BaseFolder::StreamingAssets);
//   co_await RestoreFileFromDefault("Rules.json", "Rules.json", BaseFolder::StreamingAssets);
namespace KvKit {

enum class BaseFolder {
  StreamingAssets,     // assets/
  PersistentDataPath,  // the player's data
  DataPath,            // the app's own folder, which holds assets/
};

std::filesystem::path TranslateBaseFolder(BaseFolder folder);

// Reads the file in `cachedFolder`. If it is missing, it is first copied there from `fallbackPath`.
std::expected<std::string, FileError> ReadCachedTextFile(const std::filesystem::path& relativePath,
                                                         BaseFolder fallbackPath = BaseFolder::PersistentDataPath,
                                                         BaseFolder cachedFolder = BaseFolder::PersistentDataPath);

// Creates or replaces `toFile` with a copy of `fromFile`, in the next frame.
Task<std::expected<void, FileError>> RestoreFileFromDefault(std::filesystem::path fromFile,
                                                            std::filesystem::path toFile,
                                                            BaseFolder fromFolder = BaseFolder::PersistentDataPath,
                                                            BaseFolder toFolder = BaseFolder::PersistentDataPath);

}  // namespace KvKit
