#pragma once

#include <cstdlib>
#include <string>
#include <string_view>

#include "framework/KvKit.h"

namespace KvKit {

// Reads a key or token of an outside service from the environment variable of that name; empty when it isn't set.
// Sources and assets hold no secrets. Never log or show the value.
//
//   std::string key = SecretSetting("attributionKey");
inline std::string SecretSetting(std::string_view name) {
  const char* value = std::getenv(std::string(name).c_str());
  return value ? value : "";
}

}  // namespace KvKit
