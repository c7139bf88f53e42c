/*
 * Finds files by a base folder and a relative path, and copies defaults to where the app reads
 * them. Both public operations build their paths with PathIn and move the data with Copy, which
 * holds the whole file in memory. Errors from reading and writing are passed on to the caller as
 * FileError.
 */
#include "framework/core/utils/AppFiles.h"

#include "engine/assets/Assets.h"
#include "engine/core/PlatformInfo.h"
#include "engine/core/Runtime.h"
#include "engine/core/Waits.h"
#include "framework/core/utils/Paths.h"

namespace KvKit {

namespace fs = std::filesystem;

namespace {

fs::path PathIn(BaseFolder folder, const fs::path& file) { return MergePath(TranslateBaseFolder(folder), file); }

std::expected<void, FileError> Copy(const fs::path& source, const fs::path& target) {
  const auto bytes = ReadFile(source);
  return bytes ? WriteFile(target, *bytes) : std::unexpected(bytes.error());
}

}  // namespace

fs::path TranslateBaseFolder(BaseFolder folder) {
  switch (folder) {
    case BaseFolder::StreamingAssets:
      return System<Assets>().Folder();
    case BaseFolder::PersistentDataPath:
      return System<PlatformInfo>().DataFolder;
    case BaseFolder::DataPath:
      // The folder is made absolute first, because a relative path of one part, such as "assets",
      // has an empty parent.
      return fs::absolute(System<Assets>().Folder()).parent_path();
  }
  return {};
}

std::expected<std::string, FileError> ReadCachedTextFile(const fs::path& relativePath, BaseFolder fallbackPath,
                                                         BaseFolder cachedFolder) {
  const fs::path cached = PathIn(cachedFolder, relativePath);
  // Only a missing file leads to the copy. Any other read error is returned, so a cached file that
  // exists but can't be read isn't replaced by the default.
  if (auto text = ReadFile(cached); text || !text.error().IsMissing()) return text;
  const auto copied = Copy(PathIn(fallbackPath, relativePath), cached);
  return copied ? ReadFile(cached) : std::unexpected(copied.error());
}

Task<std::expected<void, FileError>> RestoreFileFromDefault(fs::path fromFile, fs::path toFile, BaseFolder fromFolder,
                                                            BaseFolder toFolder) {
  // The paths are parameters by value because the coroutine uses them after this wait, when the
  // caller's own may be gone.
  co_await NextFrame();
  co_return Copy(PathIn(fromFolder, fromFile), PathIn(toFolder, toFile));
}

}  // namespace KvKit
