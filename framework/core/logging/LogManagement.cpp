/*
 * Brings the app's own records and the engine's console messages together in one bounded history.
 * Log prints a record and passes it to AddLog, while TakeIn does the same for messages that others
 * wrote to the console. AddLog stores the record first and then raises Added, through which the
 * remote sink gets it. The filter plays no part until the history is read. Crash reports take a
 * separate path, straight from the console.
 */
#include "framework/core/logging/LogManagement.h"

#include <algorithm>

#include "engine/core/Clock.h"
#include "engine/core/Runtime.h"
#include "engine/data/Format.h"
#include "engine/data/Random.h"
#include "framework/core/logging/LogConfig.h"
#include "framework/core/logging/LogIntake.h"
#include "framework/core/logging/StackTraceSanitizer.h"
#include "vendors/backend/CrashReports.h"

namespace KvKit {

namespace {

// Marks the log's own lines on the console, so that they aren't captured again.
constexpr std::string_view OwnLine = "KvLogs:";

MessageType ConsoleTypeOf(LogLevel level) {
  // Relies on the order of LogLevel: Critical comes after Error and is printed as an error too.
  if (level >= LogLevel::Error) return MessageType::Error;
  return level == LogLevel::Warning ? MessageType::Warning : MessageType::Log;
}

LogLevel LevelOf(MessageType type) {
  if (type == MessageType::Log) return LogConfig::Instance().ExternalLogsLevel;
  // Any type other than Log and Warning counts as an error, exceptions included.
  return type == MessageType::Warning ? LogLevel::Warning : LogLevel::Error;
}

std::string Render(const LogRecord& record) {
  const LogConfig& config = LogConfig::Instance();
  // The level is the index into LogColors, so a new LogLevel needs a colour at the same position.
  const std::string& color = record.Color.empty() ? config.LogColors[static_cast<size_t>(record.Level)] : record.Color;
  const std::string line =
      Format(config.Template(), record.Time.Format(config.DateFormat), record.Source, record.Message);
  return Format("<color={0}>{1}</color>\n", color, line);
}

}  // namespace

// The subscriptions are declared after the history, the identifier and isTelling, so whatever
// their callbacks use is constructed before them and destroyed after them.
LogManagement::LogManagement()
    : guidIdentifier(Random().Guid()),
      consoleMessages(System<Console>().Written.Listen([this](const ConsoleMessage& message) { TakeIn(message); })),
      remoteSink(Added.Listen([this](const LogRecord& record) { SendToRemoteSink(record); })) {}

LogManagement& LogManagement::Instance() { return System<LogManagement>(); }

void LogManagement::Log(LogRecord record, std::string_view stack) {
  std::string line;
  line.reserve(OwnLine.size() + record.Message.size());
  line.append(OwnLine).append(record.Message);
  // This write comes back through TakeIn, which drops it because of the marker. AddLog below is
  // what puts the record into the history, so it is there once.
  System<Console>().Write(ConsoleTypeOf(record.Level), line, stack);
  AddLog(std::move(record));
}

void LogManagement::AddLog(LogRecord record) {
  history.push_back(std::move(record));
  // A listener's own log lines and exceptions don't call the listener again.
  if (std::exchange(isTelling, true)) return;
  // Records that arrive during this call are already in the history but are not announced to any
  // listener, the remote sink included. Without the flag, a listener that logs would call itself
  // endlessly.
  Added(history.back());
  isTelling = false;
}

void LogManagement::TakeIn(const ConsoleMessage& message) {
  // The marker counts anywhere in the text, so an engine message that merely quotes it is left out
  // as well.
  if (message.text.contains(OwnLine)) return;
  AddLog({.Level = LevelOf(message.type),
          .Time = System<Clock>().UtcNow(),
          .SourceType = SourceTypes::External,
          .Source = "External",
          .Message = std::string(message.text)});
}

void LogManagement::SendToRemoteSink(const LogRecord& record) const {
  if (LogConfig::Instance().ShouldSendToLogIntake && record.SourceType != SourceTypes::Logs)
    LogIntake(record, guidIdentifier).PublishLog();
}

int LogManagement::GetLogHistoryCount() const {
  const LogConfig& config = LogConfig::Instance();
  return static_cast<int>(std::ranges::count_if(history, [&](auto& record) { return config.Shows(record); }));
}

std::vector<std::string> LogManagement::GetLogHistory(int count) const {
  const LogConfig& config = LogConfig::Instance();
  std::vector<std::string> lines;
  // Walks from the newest record back and stops at count, so the limit applies to shown records
  // and not to hidden ones. A count of 0 or less gives an empty list.
  for (auto record = history.rbegin(); record != history.rend() && std::ssize(lines) < count; ++record)
    if (config.Shows(*record)) lines.push_back(Render(*record));
  std::ranges::reverse(lines);
  return lines;
}

void LogManagement::ReportErrors() {
  // Assigning to errorReports replaces the earlier subscription, so a second call doesn't report
  // errors twice.
  errorReports = System<Console>().Written.Listen([](const ConsoleMessage& message) {
    // Messages that aren't of type Error pass only when flagged isReported. An exception merely
    // handed to LogException is therefore printed but not reported.
    if (message.type != MessageType::Error && !message.isReported) return;
    const std::string_view stack = StackTraceSanitizer::ClearStack(message.stack);
    System<Vendors::CrashReports>().RecordException({std::string(message.text), std::string(stack)});
  });
}

}  // namespace KvKit
