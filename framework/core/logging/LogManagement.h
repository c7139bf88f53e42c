#pragma once

#include <boost/circular_buffer.hpp>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Console.h"
#include "framework/KvKit.h"
#include "framework/core/logging/Log.h"

namespace KvKit {

// Keeps the latest records for the in-app log view. From the first record on, it captures the engine's console messages
// too. Callers log through KvDebug.
class LogManagement {
 public:
  static constexpr bool IsSystem = true;

  LogManagement();
  static LogManagement& Instance();

  // Prints the record on the console, then adds it. The stack tells crash reports where it was logged.
  void Log(LogRecord record, std::string_view stack);
  void AddLog(LogRecord record);

  // Raised for every record, regardless of the view's filter. The remote sink and the open view subscribe to it.
  Event<const LogRecord&> Added;

  // The number of records that pass the view's filter, and their last lines, oldest first.
  int GetLogHistoryCount() const;
  std::vector<std::string> GetLogHistory(int count) const;
  void ResetLogs() { history.clear(); }

  // Reports errors on the console, and exceptions of listeners and unawaited tasks, to the hosted backend's crash
  // reports, from now on.
  void ReportErrors();

  static constexpr int LogCapacity = 1000;

 private:
  void TakeIn(const ConsoleMessage& message);
  void SendToRemoteSink(const LogRecord& record) const;

  boost::circular_buffer<LogRecord> history{LogCapacity};
  std::string guidIdentifier;  // of this run, in posted records
  bool isTelling = false;
  Subscription consoleMessages;
  Subscription remoteSink;
  Subscription errorReports;
};

}  // namespace KvKit
