#pragma once

#include <expected>
#include <map>
#include <string>

#include "engine/data/Files.h"
#include "framework/KvKit.h"

namespace KvKit {

// Creates or replaces several files, given as paths and bytes. After an error all of them are as they were. Their
// folders must exist. The new files are written beside the old ones first, and renamed only when all are on the disk.
// If the process is killed between two renames, each file is whole, but some are old and some are new.
std::expected<void, FileError> ReplaceFiles(const std::map<std::string, std::string>& files);

}  // namespace KvKit
