#pragma once

#include "engine/core/Object.h"
#include "framework/KvKit.h"

namespace KvKit {

// Common actions for the events of an Animator or the marks of a Timeline.
//
//   auto& actions = star.Add<DefaultAnimActions>();
//   animator.StateBegan.Listen(actions, [&actions](const std::string& state) {
//     if (state == "Gone") actions.DestroyObject();
//   });
class DefaultAnimActions final : public Component {
 public:
  Event<> OnAnimationEnded;  // loses its listeners whenever the component is disabled
  double timeToResetClipEndedFlag = 0.1;

  // Raises OnAnimationEnded, and sets the flag for timeToResetClipEndedFlag seconds.
  void AnimationEnded();
  bool AnimationClipEnded() const { return animationClipEnded; }
  void ResetClipEndedFlag() { animationClipEnded = false; }
  void ClearEvents() { OnAnimationEnded.Clear(); }

  void DestroyObject();
  void DestroyDelayed(double delay);  // in real seconds; logs a warning if the object has gone by then
  void DestroyParent();
  void DisableSceneObject() { GetObject().SetActive(false); }

  void Update() override;
  void Disabled() override { ClearEvents(); }

 private:
  bool animationClipEnded = false;
  double timeCounter = 0;
};

}  // namespace KvKit
