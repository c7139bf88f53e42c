#pragma once

#include <cstdint>

namespace Engine {

// The one source of time. Whoever drives the runtime moves it: the real clock for a player, a test by hand.
// Time stands still within a frame.
class Clock {
 public:
  // Seconds since the start: scaled, as the game runs, and real.
  double GameTime() const { return gameTime; }
  double RealTime() const { return realTime; }

  // The length of the last frame.
  double Delta() const { return realDelta * scale; }
  double RealDelta() const { return realDelta; }

  std::int64_t FrameCount() const { return frames; }

  // How fast game time passes: 1 as real time, 0 not at all.
  double Scale() const { return scale; }
  void SetScale(double factor) { scale = factor; }

  void Advance(double realSeconds) {
    realDelta = realSeconds;
    realTime += realSeconds;
    gameTime += realSeconds * scale;
    ++frames;
  }

 private:
  double gameTime = 0;
  double realTime = 0;
  double realDelta = 0;
  double scale = 1;
  std::int64_t frames = 0;
};

}  // namespace Engine
