#pragma once

#include <filesystem>
#include <string>

#include "framework/KvKit.h"

// These functions compare paths as text: "." and ".." are resolved, and links are not followed.
namespace KvKit {

// Whether the path is the directory itself or lies inside it.
bool IsUnderDirectory(const std::filesystem::path& file, const std::filesystem::path& directory);

// The file's path relative to the directory. Throws std::invalid_argument when the file is outside it.
std::filesystem::path MakeRelativeTo(const std::filesystem::path& file, const std::filesystem::path& directory);

// Joins two paths, even if the second begins with a separator: "a/" and "/b" give "a/b". To leave an absolute second
// path as it is, use `first / second`.
std::filesystem::path MergePath(const std::filesystem::path& first, const std::filesystem::path& second);

// The name without the characters that no file name may have.
std::string RemoveInvalidFileNameCharacters(std::string fileName);

}  // namespace KvKit
