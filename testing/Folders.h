#pragma once

#include <filesystem>

namespace Testing {

// A new, empty folder, which the destructor removes with its contents.
class TemporaryFolder {
 public:
  TemporaryFolder();
  ~TemporaryFolder();
  TemporaryFolder(const TemporaryFolder&) = delete;
  TemporaryFolder& operator=(const TemporaryFolder&) = delete;

  const std::filesystem::path& Path() const { return path; }

 private:
  std::filesystem::path path;
};

// A copy of a folder's contents, to undo later changes.
class FolderSnapshot {
 public:
  explicit FolderSnapshot(std::filesystem::path original);

  // Files are overwritten in place, so a database that is open stays usable.
  void Restore() const;

 private:
  std::filesystem::path folder;
  TemporaryFolder copy;
};

}  // namespace Testing
