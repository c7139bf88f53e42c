#pragma once

#include "engine/core/Component.h"
#include "game/Gavelon.h"

namespace Gavelon {

// Has the lobby present a payment that comes late, when no screen waits for it any more. During the tutorial it stays
// for the next entry into the lobby, as does one that comes while the game is loading.
class LatePurchaseResults final : public Component {
 public:
  void Started() override;
};

}  // namespace Gavelon
