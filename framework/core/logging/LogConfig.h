#pragma once

#include <array>
#include <initializer_list>
#include <string>
#include <string_view>
#include <vector>

#include "framework/KvKit.h"
#include "framework/core/logging/Log.h"

namespace KvKit {

// What the in-app log view shows and how, and the settings of the remote sink (LogIntake.h). The debug panel and the
// debug configuration change it.
class LogConfig {
 public:
  static constexpr bool IsSystem = true;

  LogConfig();
  static LogConfig& Instance();

  std::string ApplicationName;  // in posted records; the bundle id at first
  bool ShouldSendToLogIntake = false;
  std::string LogIntakeBaseURL = "https://logs.corvane.example/v1/input/";
  std::string LogIntakeAPIKey;  // from the SecretSetting of this name

  LogLevel LevelOfLog = LogLevel::Verbose;      // the lowest that is shown
  LogLevel ExternalLogsLevel = LogLevel::Info;  // of plain messages captured from the engine's console
  std::string DateFormat = "hh:mm:ss.fff";
  std::array<std::string, 5> LogColors = {"#ffffff", "#A9A9A9", "#ffa500", "#ff0000", "#DC143C"};  // by level

  // A line of the view: {0} is the time, {1} the source, {2} the message. One without {0} and {1} is refused.
  const std::string& Template() const { return lineTemplate; }
  bool SetTemplate(std::string_view text);

  // The source types that are shown; All shows every one, an empty filter none.
  const std::vector<SourceTypes>& SourceTypeFilter() const { return filter; }
  void SetSourceTypeFilter(std::initializer_list<SourceTypes> types);
  void AddToSourceTypeFilter(std::initializer_list<SourceTypes> types);
  void RemoveFromSourceTypeFilter(std::initializer_list<SourceTypes> types);

  bool Shows(const LogRecord& record) const;

 private:
  std::string lineTemplate = "[{0}] [{1}]: {2}";
  std::vector<SourceTypes> filter = {SourceTypes::All};
};

}  // namespace KvKit
