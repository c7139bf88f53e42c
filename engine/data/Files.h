#pragma once

#include <expected>
#include <filesystem>
#include <string>
#include <string_view>
#include <system_error>

// Whole files, read and written so that a crash or a full disk never leaves half of one.
//
//   if (const auto picture = ReadFile(path)) Show(*picture);
//   else if (!picture.error().IsMissing()) Log(picture.error().Text);

namespace Engine {

struct FileError {
  std::error_code Code;
  std::string Text;  // for the log: what was tried, the path, the reason

  bool IsMissing() const { return Code == std::errc::no_such_file_or_directory; }
};

// The file's bytes. Files above the limit are refused unread.
std::expected<std::string, FileError> ReadFile(const std::filesystem::path& file, std::size_t limit = 256 << 20);

// Writes a temporary file, waits until the disk has it, and renames it: other readers, and the next start after a crash
// or a power cut, find the old contents or the new ones, whole. Creates missing folders.
std::expected<void, FileError> WriteFile(const std::filesystem::path& file, std::string_view bytes);
// The same without the wait, for what can be made or fetched again: a power cut can leave a broken file.
std::expected<void, FileError> WriteCacheFile(const std::filesystem::path& file, std::string_view bytes);

}  // namespace Engine
