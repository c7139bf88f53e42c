#pragma once

#include <algorithm>
#include <cstdint>
#include <limits>

#include "engine/core/Event.h"
#include "engine/data/DateTime.h"

namespace Engine {

// The game's only source of time. Runtime::Frame advances it, by the measured frame time in the game and by a chosen
// amount in a test. Time doesn't change within a frame. In a test, the date starts on 1 June 2026.
class Clock {
 public:
  static constexpr bool IsSystem = true;

  // Seconds since the start. Game time follows Scale; real time does not.
  double GameTime() const { return gameTime; }
  double RealTime() const { return realTime; }

  // The length of the last frame.
  double Delta() const { return IsHeld() ? 0 : std::min(realDelta, maxDelta) * scale; }
  double RealDelta() const { return realDelta; }

  std::int64_t FrameCount() const { return frames; }

  // Seconds by a clock that nobody can set. Unlike real time, it goes on while the device sleeps.
  double SteadyTime() const { return steadyTime; }

  // The speed of game time: 1 is real time, 0 is paused.
  double Scale() const { return scale; }
  void SetScale(double factor) { scale = factor; }

  // Something covers the whole game, such as an ad, until the subscription ends. Game time stands still, no sound is
  // heard, and popups wait before they open. Requests and loading go on.
  [[nodiscard]] Subscription Hold() {
    ++holds;
    return Subscription([this] { --holds; });
  }
  bool IsHeld() const { return holds > 0; }

  // The device's date and time.
  DateTime UtcNow() const { return utc; }
  DateTime LocalNow() const { return utc.ToLocal(); }
  // The user sets the date.
  void SetUtcNow(DateTime now) { utc = now.WithKind(DateTimeKind::Utc); }
  // The device sleeps, in a test: time passes without a frame.
  void Sleep(TimeSpan time) {
    utc += time;
    steadyTime += time.TotalSeconds();
  }
  // Switches to the system's clocks, which keep running while the device sleeps. The user can change the date.
  // A real device can also stall. A frame then advances game time by at most 0.1 s, so that the player misses no
  // animation; real time stays real.
  void FollowDevice() {
    maxDelta = 0.1;
    followsDevice = true;
    utc = SystemUtcNow();
    steadyTime = SystemSteadySeconds();
  }

  void Advance(double realSeconds) {
    realDelta = realSeconds;
    realTime += realSeconds;
    gameTime += Delta();
    utc = followsDevice ? SystemUtcNow() : utc + TimeSpan::FromSeconds(realSeconds);
    steadyTime = followsDevice ? SystemSteadySeconds() : steadyTime + realSeconds;
    ++frames;
  }

 private:
  double gameTime = 0;
  double realTime = 0;
  double realDelta = 0;
  double steadyTime = 0;
  double maxDelta = std::numeric_limits<double>::infinity();
  double scale = 1;
  int holds = 0;
  std::int64_t frames = 0;
  bool followsDevice = false;
  DateTime utc = DateTime(2026, 6, 1, 12, 0, 0, DateTimeKind::Utc);
};

}  // namespace Engine
