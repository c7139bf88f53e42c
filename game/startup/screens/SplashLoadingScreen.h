#pragma once

#include "engine/ui/Label.h"
#include "framework/core/ui/LoadingScreenBase.h"
#include "game/startup/screens/LoadingBar.h"

namespace Gavelon {

// What the player sees while the framework starts: how far it has come, and why it doesn't go on.
class SplashLoadingScreen final : public LoadingScreenBase {
 public:
  static const Template Splash;

  Ref<LoadingBar> Progress;
  Ref<Label> Problem;

  void Show() override;
};

}  // namespace Gavelon
