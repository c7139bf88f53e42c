#pragma once

#include <string_view>

#include "framework/KvKit.h"

namespace KvKit {

// Removes the logging functions from a stack trace, so that crash reports are grouped by the code that logged.
class StackTraceSanitizer {
 public:
  // The lines after the deepest logging frame; the whole stack when it has none. The result points into `stack`.
  static std::string_view ClearStack(std::string_view stack);
};

}  // namespace KvKit
