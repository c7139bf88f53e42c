#pragma once

#include <optional>

#include "engine/ui/Display.h"
#include "framework/core/signals/GameServices.h"
#include "framework/core/signals/SignalBoard.h"
#include "game/onboarding/screens/TutorialTarget.h"

namespace Testing {

// Where the tutorial asks for a tap. Empty while it asks for none, or its target is still on the way.
inline std::optional<Engine::Vector2> TutorialTap() {
  using namespace Gavelon;
  const auto step = GameServices::GetService<SignalBoard>().Look<OnOnboardingStepStartedSignal>();
  if (!step) return {};
  if (step->HighlightedElements.empty()) return Vector2{540, 1000};  // any tap goes on
  const auto* target = FindTutorialTarget(step->HighlightedElements.front());
  if (!target) return {};
  const Vector2 place = target->GetObject().GetWidget()->ScreenBounds().Center();
  return System<Display>().Bounds().Contains(place) ? std::optional(place) : std::nullopt;
}

}  // namespace Testing
