#pragma once

#include "engine/core/Task.h"
#include "framework/KvKit.h"

namespace KvKit {

// The game's consent dialog. It passes the player's choice to IPrivacyPolicy::SetConsent. Start-up continues when the
// task ends, after the dialog has closed. If the task fails, the next start asks again.
class IUserConsentSolver {
 public:
  virtual ~IUserConsentSolver() = default;
  virtual Task<> SolveConsent() = 0;
};

}  // namespace KvKit
