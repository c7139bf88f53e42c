#pragma once

#include <optional>
#include <vector>

#include "engine/motion/Animator.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/Widget.h"
#include "game/onboarding/screens/TutorialTarget.h"

namespace Gavelon {

// The scene "TutorialGuide": what the player sees of a tutorial script. It lies over the game's popups and below those
// of the system, opens with the script and closes with it.
//
// - While a step runs, the screen is dimmed, and the step's targets lie bright above the dimming, in a pulsing ring
//   under an arrow. Other widgets get no taps, also between two steps, and neither does the back key.
// - A speaker says the current line. He stands where he covers no target.
// - What is shown is on the SignalBoard (OnboardingSignals.h), so a guide or a target that appears late misses nothing.
class OnboardingHighlightController final : public Component {
 public:
  static constexpr char SceneName[] = "TutorialGuide";

  // A target's ring and arrow.
  struct Pointer {
    Ref<OnboardingHighlightableElement> target;
    Ref<Widget> ring;
    Ref<Widget> arrow;
  };

  Ref<Widget> cover;  // keeps taps from the game
  Ref<Widget> dimming;
  Ref<Widget> pointers;
  Ref<Widget> speaker;
  Ref<Animator> speakerAnimator;
  Ref<Image> speakerPicture;
  Ref<Widget> bubble;
  Ref<Label> line;
  Ref<Image> tapCue;  // while any tap will do

  void Created() override;
  void LateUpdate() override;
  void Destroyed() override { Clear(); }

 private:
  void ShowStep();
  void Clear();
  void Dim(float alpha, double delay = 0);
  void ShowLine();
  void SetCovered(bool isCovered);
  void Place(const Pointer& pointer);
  void PlaceSpeaker();

  std::vector<Pointer> enabledHighlights;
  float speakerHeight = 0;            // at which he stands if nothing is in his way
  std::optional<float> speakerPlace;  // where he stands
  bool isSpeaking = false;
  Subscription backKeyLock;
};

void BuildTutorialGuide(Object& root);

}  // namespace Gavelon
