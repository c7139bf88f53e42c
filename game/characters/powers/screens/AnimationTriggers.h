#pragma once

#include <vector>

#include "engine/motion/Animator.h"
#include "engine/ui/Image.h"
#include "game/Gavelon.h"

// Two helpers for staged scenes, which play the effects of powers from buttons or timelines, without a match.

namespace Gavelon {

// Plays groups of particle bursts, and the press of its own object's animator.
class AnimationTrigger_FX final : public Component {
 public:
  // The children of each group are bursts that are inactive at first, and have DestroysWhenDone switched off.
  std::vector<Ref<Object>> FXList;

  void OnPress() { SetTrigger("Press"); }
  void OnRelease() { SetTrigger("Release"); }
  void PlayFX(int index);  // from the start
  void StopFX(int index) { SetBurstsActive(index, false); }

 private:
  void SetTrigger(std::string_view name);
  void SetBurstsActive(int index, bool active);
};

// Plays one player's power on another.
class AnimationTriggers final : public Component {
 public:
  struct Slot {
    Ref<Animator> targetSelector, bidBoomFrameStatus, explosionFx;
    Ref<Image> bidBoomFrameCoolDown, powerCoolDown;
  };

  std::vector<Slot> slots;  // the first one is the local player's
  int sourcePlayer = 0;
  int targetPlayer = 0;
  Ref<Animator> messageHolder, shakeUI, destroyBidButton, powerFx, bidBoomFx, calculatorFx, mathScan;

  void SetTargetOponent(bool status);
  void BidBombAnimation();
  void TargetExplode();
  void CalculatorAnimation();
};

}  // namespace Gavelon
