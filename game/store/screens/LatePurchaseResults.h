#pragma once

#include "engine/core/Component.h"
#include "engine/core/Task.h"
#include "game/Gavelon.h"

namespace Gavelon {

// Shows in the lobby what no screen has waited for: a payment that came late, or goods that were delivered while the
// game was loading. It waits until the lobby's buttons are unlocked.
class LatePurchaseResults final : public Component {
 public:
  void Started() override;

 private:
  Task<> ShowAll();

  Task<> showing;
};

}  // namespace Gavelon
