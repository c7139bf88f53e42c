#pragma once

#include "engine/core/Event.h"
#include "engine/core/Task.h"
#include "framework/KvKit.h"

namespace KvKit {

// Whether the hosted backend can be used on this device.
class KvBackend {
 public:
  static constexpr double SecondsBetweenChecks = 3;

  // Finishes when the backend's dependencies are available. A failed check raises DependencyCheckFailed and is retried.
  static Task<> CheckBackendDependencies();
  static bool DependenciesResolved();

  static Event<>& DependencyCheckFailed();
};

}  // namespace KvKit
