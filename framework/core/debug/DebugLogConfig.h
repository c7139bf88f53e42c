#pragma once

#include <boost/describe/class.hpp>
#include <string>

#include "engine/data/Enum.h"
#include "framework/KvKit.h"

namespace KvKit {

enum class DebugUiPosition { TopLeft, TopRight, BottomLeft, BottomRight };
BOOST_DESCRIBE_ENUM(DebugUiPosition, TopLeft, TopRight, BottomLeft, BottomRight)

// The settings of the debug panel, from assets/DebugLogConfig.json.
struct DebugLogConfig {
  DebugUiPosition AnchorPosition = DebugUiPosition::TopLeft;  // the corner of the debug button
  bool LogToLogIntake = false;                                // whether the remote log sink starts switched on

  // Part of the file, but not used: the log view takes its colours from LogConfig.
  std::string CriticalColor = "#000000";
  std::string ErrorColor = "#ff0000";
  std::string WarningColor = "#ffff00";
  std::string InfoColor = "#808080";
  std::string VerboseColor = "#ffffff";

  // Reads the file once; without a readable one it logs a warning and uses the defaults. Every call runs Initialize.
  static const DebugLogConfig& Get();
  // Switches the remote log sink as LogToLogIntake says.
  void Initialize() const;
};
BOOST_DESCRIBE_STRUCT(DebugLogConfig, (),
                      (AnchorPosition, LogToLogIntake, CriticalColor, ErrorColor, WarningColor, InfoColor,
                       VerboseColor))

}  // namespace KvKit
