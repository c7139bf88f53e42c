#pragma once

#include <algorithm>
#include <cstdint>
#include <limits>

#include "engine/data/DateTime.h"

namespace Engine {

// The one source of time. Whoever drives the runtime moves it: the real clock for a player, a test by hand.
// Time stands still within a frame. Until somebody sets it, the device's date is one day in June.
class Clock {
 public:
  static constexpr bool IsSystem = true;

  // Seconds since the start: scaled, as the game runs, and real.
  double GameTime() const { return gameTime; }
  double RealTime() const { return realTime; }

  // The length of the last frame.
  double Delta() const { return std::min(realDelta, maxDelta) * scale; }
  double RealDelta() const { return realDelta; }

  std::int64_t FrameCount() const { return frames; }

  // How fast game time passes: 1 as real time, 0 not at all.
  double Scale() const { return scale; }
  void SetScale(double factor) { scale = factor; }

  // The device's clocks.
  DateTime UtcNow() const { return utc; }
  DateTime LocalNow() const { return utc.ToLocal(); }
  void SetUtcNow(DateTime now) { utc = now.WithKind(DateTimeKind::Utc); }
  // From now on they are the real ones, which go on while the device sleeps and which its owner may set.
  // A real device can also stall. A frame then advances game time by at most 0.1 s, so that the player misses no
  // animation; real time stays real.
  void FollowDevice() {
    maxDelta = 0.1;
    followsDevice = true;
    utc = SystemUtcNow();
  }

  void Advance(double realSeconds) {
    realDelta = realSeconds;
    realTime += realSeconds;
    gameTime += Delta();
    utc = followsDevice ? SystemUtcNow() : utc + TimeSpan::FromSeconds(realSeconds);
    ++frames;
  }

 private:
  double gameTime = 0;
  double realTime = 0;
  double realDelta = 0;
  double maxDelta = std::numeric_limits<double>::infinity();
  double scale = 1;
  std::int64_t frames = 0;
  bool followsDevice = false;
  DateTime utc = DateTime(2026, 6, 1, 12, 0, 0, DateTimeKind::Utc);
};

}  // namespace Engine
