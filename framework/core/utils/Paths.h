#pragma once

#include <filesystem>

#include "framework/KvKit.h"

// Where a file stands, by its name alone: "." and ".." are resolved, links are not followed.
namespace KvKit {

// Whether the path is the directory itself or lies inside it.
bool IsUnderDirectory(const std::filesystem::path& file, const std::filesystem::path& directory);

// The way from the directory to a file inside it; throws std::invalid_argument for any other file.
std::filesystem::path MakeRelativeTo(const std::filesystem::path& file, const std::filesystem::path& directory);

}  // namespace KvKit
