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

// What the hosted backend's library needs on a phone: software of the system, which it can install or repair. This
// computer has it all, unless somebody scripts other answers.
class Dependencies {
 public:
  std::deque<DependencyStatus> Answers;  // of the next checks

  static Engine::Task<DependencyStatus> CheckAndFix() {
    co_await Engine::NextFrame();
    auto& answers = Engine::System<Dependencies>().Answers;
    if (answers.empty()) co_return DependencyStatus::Available;
    const DependencyStatus answer = answers.front();
    answers.pop_front();
    co_return answer;
  }
};

}  // namespace Vendors
