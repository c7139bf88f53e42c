/*
 * Lifts a tutorial's target over the guide and puts it back, counting the lifts so that
 * overlapping guides can share one target.
 */
#include "game/onboarding/screens/TutorialTarget.h"

#include <algorithm>
#include <utility>

#include "engine/core/Scenes.h"
#include "framework/core/signals/GameServices.h"
#include "framework/core/signals/SignalDispatcher.h"

namespace Gavelon {

void OnboardingHighlightableElement::Started() {
  GameServices::GetService<SignalDispatcher>().Dispatch(DynamicHighlightableElementCreated{*this});
}

// With a second lift, the latest call decides whether the widget takes taps.
void OnboardingHighlightableElement::Lift(bool isClickActive) {
  constexpr int sortingOrder = 100;
  Widget& widget = *GetObject().GetWidget();
  // Only the first lift saves the place. A second one would save the lifted values, and the widget
  // could not get back.
  if (lifts++ == 0) placeBefore = {widget.Order, widget.LiftedTo, widget.BlocksTaps};
  widget.Order = sortingOrder;
  widget.LiftedTo = Layer::Guide;
  widget.BlocksTaps = isClickActive;
}

void OnboardingHighlightableElement::PutBack() {
  // After two lifts the first call just counts down to 1, and the second restores the widget. A
  // call without a lift does nothing.
  if (lifts == 0 || --lifts > 0) return;
  Widget& widget = *GetObject().GetWidget();
  widget.Order = placeBefore.order;
  widget.LiftedTo = placeBefore.layer;
  widget.BlocksTaps = placeBefore.blocksTaps;
}

void AddTutorialTarget(Widget& widget, OnboardingElementType id) {
  widget.GetObject().Add<OnboardingHighlightableElement>().id = id;
}

// Inactive targets are passed over, so several may share an id as long as one is active at a time.
OnboardingHighlightableElement* FindTutorialTarget(OnboardingElementType id) {
  const auto targets = System<Scenes>().FindAll<OnboardingHighlightableElement>();
  const auto found =
      std::ranges::find_if(targets, [=](auto* target) { return target->id == id && target->IsActive(); });
  return found == targets.end() ? nullptr : *found;
}

}  // namespace Gavelon
