#pragma once

#include <string>
#include <string_view>

#include "framework/KvKit.h"

namespace KvKit {

// Merges a remote value with the shipped default of its key.
class RemoteConfigFallbackStrategy {
 public:
  // An object gets its missing members from the default, at every depth, and is written with all scalars quoted. Arrays
  // and scalars are not merged. A value that is malformed, or of another type than the default, is replaced by it.
  static std::string Complement(const std::string& remoteValue, const std::string& defaultValue);
};

}  // namespace KvKit
