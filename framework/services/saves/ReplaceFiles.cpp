#include "framework/services/saves/ReplaceFiles.h"

#include <list>

namespace KvKit {

namespace {

namespace fs = std::filesystem;

// The replacement of one file. The destructor undoes it, unless Commit was called.
class Replacement {
 public:
  explicit Replacement(const std::string& file) : live(file), fresh(file + ".restoring"), backup(file + ".replaced") {}
  Replacement(const Replacement&) = delete;
  Replacement& operator=(const Replacement&) = delete;

  ~Replacement() {
    std::error_code problem;
    if (needsUndo && hasBackup) fs::rename(backup, live, problem);
    if (needsUndo && !hasBackup) fs::remove(live, problem);
    if (problem) return;  // the backup is the only copy now
    fs::remove(fresh, problem);
    fs::remove(backup, problem);
  }

  // The backup is a copy, so that a crash never finds the live file missing.
  void Prepare(std::string_view bytes) {
    if (!fs::is_directory(live.parent_path())) Fail(std::make_error_code(std::errc::no_such_file_or_directory));
    if (const auto written = WriteFile(fresh, bytes); !written) Fail(written.error().Code);
    hasBackup = fs::is_regular_file(live) && fs::copy_file(live, backup, fs::copy_options::overwrite_existing);
  }

  void Apply() {
    fs::rename(fresh, live);
    needsUndo = true;
  }

  void Commit() { needsUndo = false; }

 private:
  [[noreturn]] void Fail(std::error_code reason) const { throw fs::filesystem_error("can't write", live, reason); }

  fs::path live, fresh, backup;
  bool hasBackup = false;
  bool needsUndo = false;
};

}  // namespace

std::expected<void, FileError> ReplaceFiles(const std::map<std::string, std::string>& files) try {
  std::list<Replacement> replacements;
  for (const auto& [path, bytes] : files) replacements.emplace_back(path).Prepare(bytes);
  for (Replacement& replacement : replacements) replacement.Apply();
  for (Replacement& replacement : replacements) replacement.Commit();
  return {};
} catch (const fs::filesystem_error& error) {
  return std::unexpected(FileError{error.code(), error.what()});
}

}  // namespace KvKit
