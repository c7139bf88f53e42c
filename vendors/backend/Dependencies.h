#pragma once

#include <boost/describe.hpp>
#include <deque>

#include "engine/core/Task.h"
#include "engine/core/Waits.h"

namespace Vendors {

enum class DependencyStatus {
  Available,
  UnavailableDisabled,
  UnavailableInvalid,
  UnavailableMissing,
  UnavailablePermission,
  UnavailableUpdateRequired,
  UnavailableUpdating,
  UnavailableOther,
};
BOOST_DESCRIBE_ENUM(DependencyStatus, Available, UnavailableDisabled, UnavailableInvalid, UnavailableMissing,
                    UnavailablePermission, UnavailableUpdateRequired, UnavailableUpdating, UnavailableOther)

// A stand-in for the check of the system software that the backend's library needs on a phone, and can install or
// repair. It reports Available unless a test scripts other results.
class Dependencies {
 public:
  static constexpr bool IsSystem = true;

  std::deque<DependencyStatus> Results;  // the results of the next checks

  static Engine::Task<DependencyStatus> CheckAndFix() {
    co_await Engine::NextFrame();
    auto& results = Engine::System<Dependencies>().Results;
    if (results.empty()) co_return DependencyStatus::Available;
    const DependencyStatus result = results.front();
    results.pop_front();
    co_return result;
  }
};

}  // namespace Vendors
