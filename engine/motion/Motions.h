#pragma once

#include <cstdint>

#include "engine/core/Event.h"
#include "engine/core/List.h"

namespace Engine {

// Something that moves by itself, one step a frame, for as long as it is listed with the Motions.
class Moving : public ListNode {
 public:
  virtual void Step(double seconds) = 0;
  // The game ends: it won't be stepped again.
  virtual void Abandon() { Unlink(); }

 protected:
  ~Moving() = default;

 private:
  friend class Motions;
  std::int64_t round = 0;      // of its last step
  std::int64_t startedIn = 0;  // the frame
};

// Steps all that moves, in this order and by game time. The first step of what was started earlier in the same frame
// takes no time: it shows the beginning. What is started by a step has its first one in the next frame.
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
