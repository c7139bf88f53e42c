#pragma once

#include "framework/core/ui/KvSingleton.h"
#include "game/Gavelon.h"

namespace Gavelon {

// Tells the game's notifications when the player leaves and comes back. It lives as long as the app.
class AppController final : public KvSingleton<AppController> {
 public:
  void Started() override;
};

}  // namespace Gavelon
