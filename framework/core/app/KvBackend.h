#pragma once

#include "engine/core/Event.h"
#include "engine/core/Task.h"
#include "framework/KvKit.h"

namespace KvKit {

// Whether the hosted backend can be used on this device.
class KvBackend {
 public:
  static constexpr double SecondsBetweenChecks = 3;

  // Ends when all that the backend needs is there. A check that fails is told, and made again after a moment.
  static Task<> CheckBackendDependencies();
  static bool DependenciesResolved();

  static Event<>& DependencyCheckFailed();
};

}  // namespace KvKit
