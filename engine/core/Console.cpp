/*
 * Passes messages from the log functions to standard error and to the listeners of Written. They
 * all go through Write, which prints, unless it is quiet, before it raises the event, so the text
 * is out before a listener can fail. Describe turns exceptions into text on the way.
 */
#include "engine/core/Console.h"

#include <boost/core/demangle.hpp>
#include <cstdio>
#include <fmt/format.h>

#include "engine/core/Runtime.h"
#include "engine/core/Task.h"

namespace Engine {

namespace {

void Log(MessageType type, std::string_view text, const std::source_location& where) {
  System<Console>().Write(type, text,
                          fmt::format("{} ({}:{})", where.function_name(), where.file_name(), where.line()));
}

}  // namespace

void Console::Write(MessageType type, std::string_view text, std::string_view stack, bool isReported) {
  if (!quiet) {
    const std::string line = fmt::format("{}\n", text);
    std::fwrite(line.data(), 1, line.size(), stderr);  // unlike fmt::print, it doesn't throw when the disk is full
  }
  // A listener that throws would be called with its own exception, and throw again.
  const bool isException = type == MessageType::Exception;
  // The exchange sets the flag and returns its old value. An exception logged while another is
  // being delivered therefore goes no further than the printing above.
  if (isException && std::exchange(isWritingException, true)) return;
  Written(ConsoleMessage{type, text, stack, isReported});
  if (isException) isWritingException = false;
}

void LogInfo(std::string_view text, std::source_location where) { Log(MessageType::Log, text, where); }
void LogWarning(std::string_view text, std::source_location where) { Log(MessageType::Warning, text, where); }
void LogError(std::string_view text, std::source_location where) { Log(MessageType::Error, text, where); }

void LogException(std::string_view source, std::exception_ptr error, bool isReported) noexcept {
  // The function is noexcept, so an exception that escaped would end the program. The fallback
  // prints a fixed text that needs no formatting.
  try {
    System<Console>().Write(MessageType::Exception, Describe(error), source, isReported);
  } catch (...) {
    std::fputs("An exception could not be logged\n", stderr);
  }
}

std::string Describe(std::exception_ptr error) {
  // The pointer must hold an exception: rethrowing a null one is undefined.
  try {
    std::rethrow_exception(error);
  } catch (const std::exception& exception) {
    // Through the reference, typeid gives the class that was thrown, not std::exception.
    return fmt::format("{}: {}", boost::core::demangle(typeid(exception).name()), exception.what());
  } catch (const TaskCancelled&) {
    return "TaskCancelled: the awaited task was cancelled";
  } catch (...) {
    return "An exception that is no std::exception";
  }
}

}  // namespace Engine
