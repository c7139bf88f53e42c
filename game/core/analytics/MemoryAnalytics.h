#pragma once

#include "engine/core/Owner.h"
#include "engine/data/DateTime.h"
#include "framework/core/signals/SignalDispatcher.h"
#include "game/Gavelon.h"

namespace Gavelon {

// Sends a report at once, regardless of when the last one was sent.
struct ForceLowMemoryAnalyticSignal {};

// Reports when the device runs low on memory, at most once in five minutes.
class MemoryAnalytics : public Owner {
 public:
  explicit MemoryAnalytics(SignalDispatcher& signalDispatcher);

 private:
  static constexpr int INTERVAL_MIN = 5;

  void OnLowMemory();
  void LogLowMemoryAnalytics();

  DateTime lastReport;
  int recurrentAlerts = 0;
};

}  // namespace Gavelon
