#pragma once

#include "engine/core/Task.h"
#include "framework/KvKit.h"

namespace KvKit {

// How the game asks for the player's consent. The answer goes to IPrivacyPolicy::SetConsent; the task ends once the
// question is off the screen, and start-up goes on. One that fails leaves the question for the next start.
class IUserConsentSolver {
 public:
  virtual ~IUserConsentSolver() = default;
  virtual Task<> SolveConsent() = 0;
};

}  // namespace KvKit
