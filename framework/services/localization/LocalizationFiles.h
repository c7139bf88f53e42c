#pragma once

#include <string_view>

#include "engine/assets/Assets.h"
#include "framework/services/localization/Localization.h"

namespace KvKit {

// Reads a text resource: the JSON file at `path`, and all files in the folder of that name. Each file is an object of
// languages, and each language an object of keys and texts. The result is empty when there is no file.
//
// Throws a JsonError when a file has any other form, or when a key appears twice in one language, even in different
// files. Its message starts with "file:line: ".
LocalizationData ReadLocalizationFiles(const Assets& assets, std::string_view path);

}  // namespace KvKit
