#pragma once

#include "engine/motion/Timeline.h"
#include "game/onboarding/screens/TutorialClips.h"

namespace Gavelon {

// Writes the script of a tutorial onto a timeline, one row after the other. The guide is open while the timeline plays.
//
//   void WriteLobbyScript(TutorialScript& script) {
//     script.Say({TutorialSpeaker::Assistant, "Tutorial_LobbyWelcome"}, FTUEHUB_Welcome);
//     script.Line({TutorialSpeaker::Assistant, "Tutorial_LobbyPlay"})
//         .Add<GoToCitiesBehaviour>(PointAt(LOBBY_PLAY_BUTTON, FTUEHUB_Play));
//     script.Add<TimelineFinishedPlayableBehaviour>();
//   }
//   Timeline& intro = AddTutorialScript(root, "LobbyIntroduction", WriteLobbyScript);
//   intro.Play();
//
// The player can tap only what a step points at. Between FreePlay and EndFreePlay everything takes taps.
class TutorialScript {
 public:
  explicit TutorialScript(Timeline& target) : timeline(target) {}

  // The next row: a clip. Rows are half a second apart, so that one touch can't complete two of them.
  template <std::derived_from<TimelineClip> Clip, class... Settings>
  TutorialScript& Add(Settings... settings) {
    timeline.Add<Clip>(time, RowLength, std::move(settings)...);
    return Pass(RowLength);
  }
  // A clip that doesn't wait. It acts at the same moment as the row that follows.
  template <std::derived_from<TimelineClip> Clip, class... Settings>
  TutorialScript& Do(Settings... settings) {
    timeline.Add<Clip>(time, 0, std::move(settings)...);
    return *this;
  }
  // Reports a step that asks nothing of the player.
  TutorialScript& Report(OnboardingActions action);
  // A line for the row that follows: it is shown as long as that row waits, or for some seconds.
  TutorialScript& Line(TutorialLine line, double seconds = 0.01);
  // A line that stays until the player taps anywhere.
  TutorialScript& Say(TutorialLine line, OnboardingActions action);
  TutorialScript& Pass(double seconds);

  TutorialScript& FreePlay();
  TutorialScript& EndFreePlay();

 private:
  static constexpr double RowLength = 0.5;

  Timeline& timeline;
  double time = 0;
  double freeSince = 0;
};

// The settings of a step whose target is to be tapped.
OnboardingPlayableAsset PointAt(OnboardingElementType target, OnboardingActions action);

// The timeline doesn't play yet.
Timeline& AddTutorialScript(Object& parent, std::string name, void (*write)(TutorialScript&));

}  // namespace Gavelon
