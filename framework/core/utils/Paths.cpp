/*
 * Compares and joins paths without following links. IsUnderDirectory and MakeRelativeTo first
 * bring both paths to one absolute form, so a relative path counts from the current directory.
 */
#include "framework/core/utils/Paths.h"

#include <algorithm>
#include <stdexcept>

namespace KvKit {

namespace {

std::filesystem::path Normalised(const std::filesystem::path& path) {
  const std::filesystem::path full = std::filesystem::absolute(path).lexically_normal();
  // A trailing separator leaves an empty last part, which would match nothing in a longer path.
  // "/data/app/" becomes "/data/app" here.
  return full.has_filename() ? full : full.parent_path();
}

}  // namespace

bool IsUnderDirectory(const std::filesystem::path& file, const std::filesystem::path& directory) {
  const std::filesystem::path inner = Normalised(file), outer = Normalised(directory);
  // Whole parts are compared, not letters, so "/data/app2/one" isn't under "/data/app". The
  // directory's parts must all be matched.
  return std::ranges::mismatch(outer, inner).in1 == outer.end();
}

std::filesystem::path MakeRelativeTo(const std::filesystem::path& file, const std::filesystem::path& directory) {
  if (!IsUnderDirectory(file, directory))
    throw std::invalid_argument("File path must be under parent directory to be made relative");
  return Normalised(file).lexically_relative(Normalised(directory));
}

std::filesystem::path MergePath(const std::filesystem::path& first, const std::filesystem::path& second) {
  // The root is dropped because operator/ would let an absolute second path replace the first.
  return first / second.relative_path();
}

std::string RemoveInvalidFileNameCharacters(std::string fileName) {
  std::erase_if(fileName, [](char letter) { return letter == '/' || letter == '\0'; });
  return fileName;
}

}  // namespace KvKit
