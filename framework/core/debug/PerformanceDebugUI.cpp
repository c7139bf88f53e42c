/*
 * Averages the frame time on each update and writes it as a frame rate, while the memory label is
 * rewritten at a slower interval.
 */
#include "framework/core/debug/PerformanceDebugUI.h"

#include "engine/core/Clock.h"
#include "engine/core/PlatformInfo.h"
#include "engine/core/Runtime.h"
#include "engine/data/Format.h"
#include "framework/core/debug/RequireField.h"

namespace KvKit {

namespace {

constexpr double MEMORY_TO_MB = 0.000001;
constexpr double SEC_TO_MSEC = 1000;

}  // namespace

void PerformanceDebugUI::Started() {
  RequireField(MemoryText, "MemoryText");
  RequireField(FpsText, "FpsText");
  ShowFrameRate();
  ShowMemory();
}

void PerformanceDebugUI::Update() {
  const double delta = System<Clock>().RealDelta();
  // Moves a tenth of the way to the latest frame by default. It starts at 0, so a first frame of
  // 0.02 gives 0.002, shown as 500 fps.
  smoothDeltaTime += (delta - smoothDeltaTime) * SmoothFactor;
  ShowFrameRate();
  accumulatedTime += delta;
  if (accumulatedTime > RefreshRateInSeconds) ShowMemory();
}

void PerformanceDebugUI::ShowFrameRate() {
  // Guards the division before the first frame.
  const double fps = smoothDeltaTime > 0 ? 1 / smoothDeltaTime : 0;
  FpsText->SetText(Format(FPS_FORMAT, fps, smoothDeltaTime * SEC_TO_MSEC));
}

void PerformanceDebugUI::ShowMemory() {
  MemoryText->SetText(Format(MEMORY_FORMAT, static_cast<double>(UsedMemory()) * MEMORY_TO_MB));
  accumulatedTime = 0;
}

}  // namespace KvKit
