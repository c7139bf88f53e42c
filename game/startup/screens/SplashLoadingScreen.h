#pragma once

#include "framework/core/ui/LoadingScreenBase.h"
#include "game/startup/screens/LoadingBar.h"

namespace Gavelon {

// The loading screen of the framework's start-up: a progress bar, and an error message while the backend is
// unavailable.
class SplashLoadingScreen final : public LoadingScreenBase {
 public:
  static const Template Splash;

  Ref<LoadingBar> Progress;

  void Show() override;
};

}  // namespace Gavelon
