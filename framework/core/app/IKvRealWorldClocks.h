#pragma once

#include <optional>
#include <string>

#include "engine/data/DateTime.h"
#include "framework/KvKit.h"

namespace KvKit {

// A span of real time. It may be read as one countdown, or as cycles of the same length that follow one another.
struct KvClockInfo {
  std::string Id;
  DateTime StartTime;  // UTC
  DateTime EndTime;

  TimeSpan RemainingTime() const;  // below zero after the end
  TimeSpan ElapsedTime() const;    // below zero before the start
  TimeSpan CycleTime() const { return EndTime - StartTime; }
  double Progress() const;  // 0 at the start and 1 at the end; not clamped

  // Within the current cycle.
  double ElapsedCycleTimeInSeconds() const;
  double RemainingCycleTimeInSeconds() const;
};

// Named clocks that keep running while the app is closed.
class IKvRealWorldClocks {
 public:
  virtual ~IKvRealWorldClocks() = default;

  // A clock of the same id is replaced.
  virtual KvClockInfo SetClock(const std::string& id, DateTime startTime, DateTime endTime) = 0;
  virtual KvClockInfo SetClock(const std::string& id, double offsetInSeconds) = 0;  // starts now
  virtual std::optional<KvClockInfo> GetClock(const std::string& id) const = 0;
  virtual void RemoveClock(const std::string& id) = 0;
};

}  // namespace KvKit
