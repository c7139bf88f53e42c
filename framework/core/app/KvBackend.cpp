#include "framework/core/app/KvBackend.h"

#include "engine/data/Record.h"
#include "framework/core/logging/KvDebug.h"
#include "vendors/backend/Dependencies.h"

namespace KvKit {

namespace {

struct Backend : Owner {
  static constexpr bool IsSystem = true;

  bool dependenciesResolved = false;
  Event<> checkFailed;
  Task<> checking;

  Task<> Check();
};

Task<> Backend::Check() {
  while (!dependenciesResolved) {
    KvDebug::Log("[KvBackend] Checking and Fixing dependecies ...");
    const auto status = co_await Vendors::Dependencies::CheckAndFix();
    dependenciesResolved = status == Vendors::DependencyStatus::Available;
    if (dependenciesResolved) break;
    KvDebug::LogError(Format("Could not resolve all Backend dependencies. Dependency Status: {0}", EnumName(status)));
    checkFailed();
    co_await RealSeconds(KvBackend::SecondsBetweenChecks);
  }
  KvDebug::Log("[KvBackend] All Backend dependencies resolved.");
}

}  // namespace

Task<> KvBackend::CheckBackendDependencies() {
  auto& backend = System<Backend>();
  if (backend.dependenciesResolved)
    KvDebug::Log("[KvBackend] Dependencies already resolved");
  else if (!backend.checking.IsRunning())
    backend.checking = backend.Check();
  return backend.checking;
}

bool KvBackend::DependenciesResolved() { return System<Backend>().dependenciesResolved; }
Event<>& KvBackend::DependencyCheckFailed() { return System<Backend>().checkFailed; }

}  // namespace KvKit
