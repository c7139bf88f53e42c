#pragma once

#include "engine/core/Object.h"
#include "framework/core/signals/GameServices.h"
#include "game/onboarding/OnboardingDAO.h"

namespace Gavelon {

// Hides its object from a player who hasn't finished the tutorial. It looks once, before the object is drawn.
class OnboardingObjectToggle final : public Component {
 public:
  bool shouldCheckTutorial = true;

  void Started() override {
    if (shouldCheckTutorial) GetObject().SetActive(GameServices::GetService<OnboardingDAO>().HasFinishedOnboarding());
  }
};

}  // namespace Gavelon
