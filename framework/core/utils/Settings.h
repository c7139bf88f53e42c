#pragma once

#include <cstdlib>
#include <string>
#include <string_view>

#include "framework/KvKit.h"

namespace KvKit {

// A key or token of an outside service. Source and assets hold none: they are handed to the running program as
// environment variables, and one that isn't there is empty. Never log or show one.
//
//   std::string key = SecretSetting("attributionKey");
inline std::string SecretSetting(std::string_view name) {
  const char* value = std::getenv(std::string(name).c_str());
  return value ? value : "";
}

}  // namespace KvKit
