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
  std::string_view stack;  // one frame a line, the innermost first
};

// The engine's console: everything that goes wrong inside the engine, and all that the game's own log prints, passes
// here. Listeners are told of every message on the main thread; without `quiet` it goes to standard error as well. What
// they throw meanwhile is told to nobody.
class Console {
 public:
  void Write(MessageType type, std::string_view text, std::string_view stack);

  Event<const ConsoleMessage&> Written;
  bool quiet = false;

 private:
  bool tellsException = false;
};

void LogInfo(std::string_view text, std::source_location where = std::source_location::current());
void LogWarning(std::string_view text, std::source_location where = std::source_location::current());
void LogError(std::string_view text, std::source_location where = std::source_location::current());

// Reports an exception that nobody can catch any more: one out of a hook, a listener or a task that nobody awaits.
void LogException(std::string_view source, std::exception_ptr error) noexcept;

// Makes a call that may fail without harm to the caller: what it throws is reported. Returns whether it went well.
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
