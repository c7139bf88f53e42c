#pragma once

#include <string>
#include <string_view>

#include "framework/KvKit.h"

namespace KvKit {

// How a remote value and the default that the app brings for its key make one.
class RemoteConfigFallbackStrategy {
 public:
  // An object gets the members that it lacks, at every depth, and is written with all its scalars quoted. Lists and
  // scalars stay whole. A value that is broken, or of another kind than its default, gives way to it.
  static std::string Complement(const std::string& remoteValue, const std::string& defaultValue);
};

}  // namespace KvKit
