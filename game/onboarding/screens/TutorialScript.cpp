/*
 * Lays out a tutorial as clips on a timeline, from calls that can be chained. The member time is
 * where the next clip begins: Pass moves it, and so does each row, while Line and Report leave it
 * alone, so that what they add starts together with the row after them. AddTutorialScript runs the
 * writer first and adds the guide's clip last, because the length is known only then.
 */
#include "game/onboarding/screens/TutorialScript.h"

#include "engine/core/Scenes.h"
#include "game/onboarding/screens/OnboardingHighlightController.h"

namespace Gavelon {

namespace {

// Keeps the guide open from the first clip to the last.
class GuideClip final : public TimelineClip {
 public:
  void Entered() override { System<Scenes>().LoadAdditive(OnboardingHighlightController::SceneName); }
  void Left() override { System<Scenes>().Unload(OnboardingHighlightController::SceneName); }
};

}  // namespace

TutorialScript& TutorialScript::Report(OnboardingActions action) {
  timeline.Mark(time, [action] { OnboardingAnalytics::TriggerAction(action); });
  return *this;
}

// A row that waits freezes the timeline inside the line's clip, however short that is.
TutorialScript& TutorialScript::Line(TutorialLine line, double seconds) {
  timeline.Add<Publishing<TutorialLine>>(time, seconds, std::move(line));
  return *this;
}

// The line takes no time of its own, so the click's row starts with it and freezes both.
// Unassigned turns the analytics off.
TutorialScript& TutorialScript::Say(TutorialLine line, OnboardingActions action) {
  return Line(std::move(line))
      .Add<WaitForClickPlayableBehaviour>(OnboardingPlayableAsset{
          .shouldLogAnalytics = action != OnboardingActions::Unassigned, .analyticsTrigger = action});
}

// The length is set as well, so that a pause after the last clip still belongs to the script.
TutorialScript& TutorialScript::Pass(double seconds) {
  time += seconds;
  timeline.SetLength(time);
  return *this;
}

TutorialScript& TutorialScript::FreePlay() {
  freeSince = time;
  return *this;
}

TutorialScript& TutorialScript::EndFreePlay() {
  timeline.Add<Publishing<TutorialFreePlay>>(freeSince, time - freeSince, TutorialFreePlay{});
  return *this;
}

OnboardingPlayableAsset PointAt(OnboardingElementType target, OnboardingActions action) {
  return {.showHighlight = true,
          .showArrow = true,
          .highlightedElements = {target},
          .shouldLogAnalytics = action != OnboardingActions::Unassigned,
          .analyticsTrigger = action};
}

// The TutorialScript ends with this call, so write must not keep a reference to it.
Timeline& AddTutorialScript(Object& parent, std::string name, void (*write)(TutorialScript&)) {
  auto& timeline = parent.AddChild(std::move(name)).Add<Timeline>();
  TutorialScript script(timeline);
  write(script);
  timeline.Add<GuideClip>(0, timeline.Length());
  return timeline;
}

}  // namespace Gavelon
