/*
 * Gives animation events simple things to do: report that a clip ended, or destroy the object or
 * its parent. The end flag is cleared by Update once its time has run out.
 */
#include "framework/core/ui/components/DefaultAnimActions.h"

#include "engine/core/Clock.h"
#include "engine/core/Console.h"
#include "engine/core/Runtime.h"
#include "framework/core/async/KvTimer.h"

namespace KvKit {

namespace {

void DestroyOrWarn(const Ref<Object>& object) {
  if (!object) return LogWarning("[Default AnimationAction]: Object Already deleted");
  object->Destroy();
}

}  // namespace

void DefaultAnimActions::AnimationEnded() {
  animationClipEnded = true;
  // A new end restarts the time, so ends in quick succession keep the flag set without a gap.
  timeCounter = 0;
  OnAnimationEnded();
}

void DefaultAnimActions::Update() {
  if (!animationClipEnded) return;
  timeCounter += System<Clock>().Delta();
  if (timeCounter >= timeToResetClipEndedFlag) ResetClipEndedFlag();
}

void DefaultAnimActions::DestroyObject() { DestroyOrWarn(GetObject()); }

void DefaultAnimActions::DestroyDelayed(double delay) {
  // The timer holds a reference to the object and not to this component, which may be gone when
  // the delay is over. The reference is then empty and leads to the warning.
  KvTimer::RunWithDelay(delay, [object = Ref<Object>(GetObject())] { DestroyOrWarn(object); });
}

void DefaultAnimActions::DestroyParent() { DestroyOrWarn(GetObject().Parent()); }

}  // namespace KvKit
