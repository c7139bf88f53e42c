/*
 * Steps the listed animations once per frame, list by list, using a round number stamped on each
 * entry to tell which are still due.
 */
#include "engine/motion/Motions.h"

#include "engine/core/Clock.h"
#include "engine/core/Loop.h"
#include "engine/core/Runtime.h"

namespace Engine {

Motions::Motions() {
  stepping = System<Loop>().Moving.Listen([this] {
    ++round;
    StepAll(animators);
    StepAll(tweens);
    StepAll(timelines);
  });
}

Motions::~Motions() {
  // Abandon must unlink the entry, or this loop would never end.
  for (auto* list : {&animators, &tweens, &timelines})
    while (!list->IsEmpty()) list->Front().Abandon();
}

void Motions::Start(Moving& moving, List<Moving>& among) {
  moving.round = round;
  moving.startedIn = System<Clock>().FrameCount();
  among.PushBack(moving);
}

void Motions::StepAll(List<Moving>& list) {
  const Clock& clock = System<Clock>();
  // Rotate through the list once. Any step may add or remove entries.
  while (!list.IsEmpty() && list.Front().round != round) {
    Moving& moving = list.Front();
    moving.round = round;
    // Requeued before Step, which may unlink it; stamped entries gather at the back.
    list.PushBack(moving);
    moving.Step(moving.startedIn == clock.FrameCount() ? 0 : clock.Delta());
  }
}

}  // namespace Engine
