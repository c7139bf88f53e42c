/*
 * Reads a file into memory in one go and replaces files by writing a neighbour and renaming it
 * over the target. System failures come back as values built from errno, so errno has to be picked
 * up before another call can change it. Both public writers share one routine and differ only in
 * whether they wait for the disk.
 */
#include "engine/data/Files.h"

#include <algorithm>
#include <cerrno>
#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>
#include <utility>

namespace Engine {
namespace {

// A file descriptor that closes with its scope.
class Descriptor {
 public:
  // The mode counts only when the file is created: it is then open to its owner alone. O_CLOEXEC
  // keeps the descriptor out of programs started by this process.
  Descriptor(const std::filesystem::path& path, int flags) : number(::open(path.c_str(), flags | O_CLOEXEC, 0600)) {}
  ~Descriptor() { Close(); }
  Descriptor(const Descriptor&) = delete;
  Descriptor& operator=(const Descriptor&) = delete;

  bool IsOpen() const { return number >= 0; }
  operator int() const { return number; }
  // The number is cleared before closing, so the destructor can't close it a second time. Closing
  // what isn't open counts as success.
  bool Close() { return number < 0 || ::close(std::exchange(number, -1)) == 0; }

 private:
  int number;
};

std::unexpected<FileError> Failure(std::string_view action, const std::filesystem::path& file, int reason = errno) {
  const std::error_code code(reason, std::generic_category());
  return std::unexpected(FileError{code, std::string(action) + " " + file.string() + ": " + code.message()});
}

bool WriteAll(int descriptor, std::string_view bytes) {
  while (!bytes.empty()) {
    const ssize_t written = ::write(descriptor, bytes.data(), bytes.size());
    if (written < 0 && errno != EINTR) return false;
    // An interrupted write returns -1; it removes nothing here, and the loop tries the same bytes
    // again.
    bytes.remove_prefix(static_cast<std::size_t>(std::max<ssize_t>(written, 0)));
  }
  return true;
}

}  // namespace

std::expected<std::string, FileError> ReadFile(const std::filesystem::path& file, std::size_t limit) {
  const Descriptor source(file, O_RDONLY);
  struct stat about{};
  if (!source.IsOpen() || ::fstat(source, &about) != 0) return Failure("can't read", file);
  // Opening a folder for reading succeeds, so it has to be refused explicitly.
  if (S_ISDIR(about.st_mode)) return Failure("can't read", file, EISDIR);
  if (static_cast<std::size_t>(about.st_size) > limit) return Failure("can't read", file, EFBIG);

  std::string bytes(static_cast<std::size_t>(about.st_size), '\0');
  std::size_t filled = 0;
  while (filled < bytes.size()) {
    const ssize_t count = ::read(source, bytes.data() + filled, bytes.size() - filled);
    if (count < 0 && errno == EINTR) continue;
    if (count < 0) return Failure("can't read", file);
    if (count == 0) break;  // it became shorter meanwhile
    filled += static_cast<std::size_t>(count);
  }
  bytes.resize(filled);
  return bytes;
}

static std::expected<void, FileError> Write(const std::filesystem::path& file, std::string_view bytes, bool isFlushed) {
  const std::filesystem::path folder = file.has_parent_path() ? file.parent_path() : ".";
  std::error_code ignored;  // a folder that can't be made shows when the file is opened
  std::filesystem::create_directories(folder, ignored);

  // The temporary file lies in the same folder because a rename can't cross file systems.
  std::filesystem::path beside = file;
  beside += ".new";
  Descriptor target(beside, O_WRONLY | O_CREAT | O_TRUNC);
  if (!target.IsOpen()) return Failure("can't write", beside);
  // The order matters: the bytes must be written, flushed and closed without an error before the
  // rename replaces the old file.
  if (!WriteAll(target, bytes) || (isFlushed && ::fsync(target) != 0) || !target.Close() ||
      ::rename(beside.c_str(), file.c_str()) != 0) {
    // Saved first, since unlink can overwrite errno.
    const int reason = errno;
    ::unlink(beside.c_str());
    return Failure("can't write", file, reason);
  }
  if (isFlushed) ::fsync(Descriptor(folder, O_RDONLY | O_DIRECTORY));  // the new name survives a power cut, too
  return {};
}

std::expected<void, FileError> WriteFile(const std::filesystem::path& file, std::string_view bytes) {
  return Write(file, bytes, true);
}

std::expected<void, FileError> WriteCacheFile(const std::filesystem::path& file, std::string_view bytes) {
  return Write(file, bytes, false);
}

}  // namespace Engine
