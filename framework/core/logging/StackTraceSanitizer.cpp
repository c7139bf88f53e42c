/*
 * Searches the trace for the listed logging calls and drops everything up to the end of the
 * furthest line found.
 */
#include "framework/core/logging/StackTraceSanitizer.h"

#include <algorithm>

namespace KvKit {

namespace {

constexpr std::string_view logMethods[] = {"Engine::LogError(", "KvKit::LogManagement::Log(",
                                           "KvKit::KvDebug::LogError(", "Engine::Console::Write("};

}  // namespace

std::string_view StackTraceSanitizer::ClearStack(std::string_view stack) {
  std::size_t cut = 0;
  for (const std::string_view method : logMethods) {
    // For a method that isn't in the stack, the inner search gives npos, and a search from there
    // gives npos again, so the cut stays as it was.
    const std::size_t lineEnd = stack.find('\n', stack.find(method));
    if (lineEnd != std::string_view::npos) cut = std::max(cut, lineEnd + 1);
  }
  return stack.substr(cut);
}

}  // namespace KvKit
