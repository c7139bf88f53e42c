#pragma once

#include <cstdint>

#include "engine/core/Event.h"
#include "engine/core/List.h"

namespace Engine {

// The base class of animators, tweens and timelines. It is stepped once per frame while it is in a list of Motions.
class Moving : public ListNode {
 public:
  virtual void Step(double seconds) = 0;
  // Called when the game ends; there will be no further step.
  virtual void Abandon() { Unlink(); }

 protected:
  ~Moving() = default;

 private:
  friend class Motions;
  std::int64_t round = 0;      // of its last step
  std::int64_t startedIn = 0;  // a frame number
};

// Steps all animators, then tweens, then timelines, by game time. An animation that was started earlier in the frame
// gets a first step of zero seconds, which shows its start. One that is started during a step begins in the next frame.
class Motions {
 public:
  static constexpr bool IsSystem = true;

  Motions();
  ~Motions();

  List<Moving> animators;
  List<Moving> tweens;
  List<Moving> timelines;

  void Start(Moving& moving, List<Moving>& among);

 private:
  void StepAll(List<Moving>& list);

  std::int64_t round = 0;
  Subscription stepping;
};

}  // namespace Engine
