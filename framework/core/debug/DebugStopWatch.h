#pragma once

#include <string>

#include "framework/KvKit.h"
#include "framework/core/logging/Log.h"

namespace KvKit {

// Logs how long something has taken, in builds whose configuration sets debugStopwatch. It reads the game's Clock,
// which stands still within a frame.
//
//   const DebugStopWatch watch("login", SourceTypes::Game);
//   co_await KvApp::Login().Login(Providers::Backend);
//   watch.FinishTimer();  // timer login total time: 00:00:01.2500000
class DebugStopWatch {
 public:
  DebugStopWatch(std::string what, SourceTypes type);

  void FinishTimer() const;

 private:
  std::string description;
  SourceTypes logType;
  double startTime;
};

}  // namespace KvKit
