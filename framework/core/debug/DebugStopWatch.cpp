/*
 * Notes the clock's real time at construction and logs the difference in FinishTimer; the start is
 * never reset, so a second call measures from construction again: begun at 12.5, finished at
 * 13.75, it logs 1.25 seconds.
 */
#include "framework/core/debug/DebugStopWatch.h"

#include "engine/core/Clock.h"
#include "engine/core/Runtime.h"
#include "framework/core/logging/BuildConfig.h"
#include "framework/core/logging/KvDebug.h"

namespace KvKit {

DebugStopWatch::DebugStopWatch(std::string what, SourceTypes type)
    : description(std::move(what)), logType(type), startTime(System<Clock>().RealTime()) {}

void DebugStopWatch::FinishTimer() const {
  if (!BuildConfig::Get().debugStopwatch) return;
  const TimeSpan elapsed = TimeSpan::FromSeconds(System<Clock>().RealTime() - startTime);
  KvDebug::Log("timer " + description + " total time: " + elapsed.ToText(), "DebugStopWatch", logType);
}

}  // namespace KvKit
