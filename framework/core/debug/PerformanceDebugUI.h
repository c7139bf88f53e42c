#pragma once

#include "engine/ui/Label.h"
#include "framework/KvKit.h"

namespace KvKit {

// Shows the smoothed frame rate and the allocated memory in two labels, while it is active.
class PerformanceDebugUI final : public Component {
 public:
  static constexpr const char* FPS_FORMAT = "{0:0.} fps ({1:0.0} ms)";
  static constexpr const char* MEMORY_FORMAT = "{0:0.0} Mb";

  Ref<Label> FpsText;
  Ref<Label> MemoryText;
  double RefreshRateInSeconds = 2;  // of the memory label
  double SmoothFactor = 0.1;        // the weight of the latest frame

  void Started() override;
  void Update() override;

 private:
  void ShowFrameRate();
  void ShowMemory();

  double smoothDeltaTime = 0;
  double accumulatedTime = 0;
};

}  // namespace KvKit
