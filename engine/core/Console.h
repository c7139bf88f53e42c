#pragma once

#include <concepts>
#include <exception>
#include <source_location>
#include <string>
#include <string_view>

#include "engine/core/Event.h"

namespace Engine {

enum class MessageType { Error, Assert, Warning, Log, Exception };

struct ConsoleMessage {
  MessageType type;
  std::string_view text;
  std::string_view stack;   // one frame per line, the innermost first
  bool isReported = false;  // an exception that belongs in the crash reports, as all errors do
};

// The engine's console: it receives the engine's own errors and everything that the game's log prints. It raises
// `Written` on the main thread for each message, and prints it to standard error unless `quiet` is set. What a listener
// throws while an exception is being reported is not passed to the listeners again.
class Console {
 public:
  static constexpr bool IsSystem = true;

  void Write(MessageType type, std::string_view text, std::string_view stack, bool isReported = false);

  Event<const ConsoleMessage&> Written;
  bool quiet = false;

 private:
  bool isWritingException = false;
};

void LogInfo(std::string_view text, std::source_location where = std::source_location::current());
void LogWarning(std::string_view text, std::source_location where = std::source_location::current());
void LogError(std::string_view text, std::source_location where = std::source_location::current());

// Logs an exception that no caller can catch: one from a hook, a listener or a task that nobody awaits. The last two
// are also reported as crashes.
void LogException(std::string_view source, std::exception_ptr error, bool isReported) noexcept;

// Calls the function and logs whatever it throws. Returns false if it threw.
bool Attempt(std::string_view source, std::invocable auto&& call) noexcept {
  try {
    call();
    return true;
  } catch (...) {
    LogException(source, std::current_exception());
    return false;
  }
}

// The text of an exception, whatever its type.
std::string Describe(std::exception_ptr error);

}  // namespace Engine
