/*
 * Turns a logging call into a LogRecord with a UTC time and the place it came from, and hands it
 * to LogManagement, which also serves the history calls.
 */
#include "framework/core/logging/KvDebug.h"

#include <fmt/format.h>

#include "engine/core/Clock.h"
#include "engine/core/PlatformInfo.h"
#include "engine/core/Runtime.h"
#include "framework/core/logging/BuildConfig.h"
#include "framework/core/logging/LogManagement.h"

namespace KvKit {

// In the editor the build configuration isn't read here, so a missing one can't throw.
bool KvDebug::IsDebug() { return System<PlatformInfo>().IsEditor || BuildConfig::Get().debugLogs; }

void KvDebug::Write(LogLevel level, std::string_view text, std::string_view source, SourceTypes type,
                    const Where& where, std::string_view color) {
  fmt::memory_buffer stack;
  // Gives the calling function, then its file and line in brackets.
  fmt::format_to(std::back_inserter(stack), "{} ({}:{})", where.function_name(), where.file_name(), where.line());
  // The record gets its own copies of the texts. The buffer has no terminating zero, so its size
  // is passed along.
  LogManagement::Instance().Log({.Level = level,
                                 .Time = System<Clock>().UtcNow(),
                                 .SourceType = type,
                                 .Source = std::string(source),
                                 .Message = std::string(text),
                                 .Color = std::string(color)},
                                {stack.data(), stack.size()});
}

std::vector<std::string> KvDebug::GetLogHistory(int count) { return LogManagement::Instance().GetLogHistory(count); }
void KvDebug::ClearLogHistory() { LogManagement::Instance().ResetLogs(); }
void KvDebug::RegisterLogHandler() { LogManagement::Instance().ReportErrors(); }

}  // namespace KvKit
