#pragma once

#include <string>

#include "engine/data/DateTime.h"
#include "engine/data/Enum.h"
#include "framework/KvKit.h"

namespace KvKit {

enum class LogLevel { Verbose, Info, Warning, Error, Critical };
BOOST_DESCRIBE_ENUM(LogLevel, Verbose, Info, Warning, Error, Critical)

// The category of a record, for the filter of the log view and for the remote sink.
enum class SourceTypes {
  All = -1,  // only in a filter
  Undefined,
  Build,
  Ads,
  External,  // captured from the engine's console
  Logs,      // never sent to the remote sink
  Game,
  TimerAds,
};
BOOST_DESCRIBE_ENUM(SourceTypes, All, Undefined, Build, Ads, External, Logs, Game, TimerAds)

struct LogRecord {
  LogLevel Level = LogLevel::Verbose;
  DateTime Time;  // UTC
  SourceTypes SourceType = SourceTypes::Undefined;
  std::string Source;
  std::string Message;
  std::string Color;  // instead of the colour of its level
};

}  // namespace KvKit
