#include "engine/core/Scenes.h"
#include "game/onboarding/screens/OnboardingHighlightController.h"

namespace Gavelon {

void RegisterOnboardingScenes(Scenes& scenes) {
  scenes.Register(OnboardingHighlightController::SceneName, BuildTutorialGuide, Layer::Guide);
}

}  // namespace Gavelon
