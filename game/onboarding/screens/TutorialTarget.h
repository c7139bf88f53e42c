#pragma once

#include <optional>

#include "engine/ui/Widget.h"
#include "game/onboarding/OnboardingSignals.h"

namespace Gavelon {

// Marks a widget that the tutorial can point at. See OnboardingHighlightController for what happens with it.
class OnboardingHighlightableElement final : public Component {
 public:
  OnboardingElementType id = OnboardingElementType::NONE;

  void Started() override;

  // Shows the widget over the guide's dimming, until each call has been undone: one guide may close after the next has
  // opened. It can be tapped there, or only be seen.
  void Lift(bool isClickActive);
  void PutBack();

 private:
  struct Place {
    std::optional<int> order;
    Layer layer = Layer::Screen;
    bool blocksTaps = true;
  };
  int lifts = 0;
  Place placeBefore;  // while it is lifted
};

// A target has appeared, perhaps in the middle of the step that points at it.
struct DynamicHighlightableElementCreated {
  Ref<OnboardingHighlightableElement> Element;
};

void AddTutorialTarget(Widget& widget, OnboardingElementType id);

// The one that is in use, if there are several. Null if there is none.
OnboardingHighlightableElement* FindTutorialTarget(OnboardingElementType id);

}  // namespace Gavelon
