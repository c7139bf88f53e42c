/*
 * Follows a pointer from press to release and keeps the colliders of draggable pictures in step
 * with their size. KvInteractionLib hands out a gesture only while the pointer is down and no
 * other is being monitored. MonitorTouch then starts a task that updates the gesture in every
 * frame and calls back. A count shared through the runtime tells whether a gesture is in progress,
 * and it rises when monitoring starts, not when the gesture is handed out.
 */
#include "framework/core/ui/components/Interaction.h"

#include <cmath>

#include "engine/core/Waits.h"
#include "engine/ui/Camera.h"
#include "engine/ui/Input.h"

namespace KvKit {

namespace {

struct MonitoredGestures {
  static constexpr bool IsSystem = true;

  // Counts a gesture for as long as the subscription lives.
  Subscription Add() {
    ++count;
    // The count falls when the subscription is destroyed, so a task that is stopped early does not
    // block later gestures.
    return Subscription([this] { --count; });
  }

  int count = 0;
};

}  // namespace

// Distances are fractions of the screen, so the limit is alike at every resolution. Only start and
// end count: a drag that returns to its start is a tap, however long it took.
bool Interaction::IsTap() const {
  const Vector2 moved = position - initialPosition, screen = System<Display>().Size;
  return std::abs(moved.x) / screen.x < tapThreshold && std::abs(moved.y) / screen.y < tapThreshold;
}

void Interaction::MonitorTouch(Component& owner, InteractionCallback moved, InteractionCallback ended) {
  // The task shares ownership, so the caller may drop the gesture at once. The gesture must
  // therefore be held by a shared_ptr, as GetSingleTouchInteraction makes it.
  WatchInteraction(owner, shared_from_this(), std::move(moved), std::move(ended));
}

Task<> Interaction::WatchInteraction(Ref<Component> owner, std::shared_ptr<Interaction> gesture,
                                     InteractionCallback moved, InteractionCallback ended) {
  Subscription inCourse = System<MonitoredGestures>().Add();
  const Input& input = System<Input>();
  const double startTime = System<Clock>().GameTime();
  gesture->position = gesture->initialPosition = input.PointerPosition();
  while (input.IsPointerDown()) {
    // The first call comes at once, with the initial position, before any frame has passed.
    if (moved) moved(*gesture);
    co_await NextFrame();
    gesture->duration = System<Clock>().GameTime() - startTime;
    gesture->position = input.PointerPosition();  // also of the release, or a quick flick would count as a tap
  }
  // A click stops counting before its callback, which can therefore start the next gesture. Other
  // types count until the callback has returned.
  if (gesture->type == InteractionType::click) inCourse.Cancel();
  if (ended) ended(*gesture);
}

bool KvInteractionLib::SingleInteractionInCourse() { return System<MonitoredGestures>().count > 0; }

std::shared_ptr<Interaction> KvInteractionLib::GetSingleTouchInteraction() {
  const Input& input = System<Input>();
  // Callers get null when the pointer is already up or another gesture is being followed.
  if (!input.IsPointerDown() || SingleInteractionInCourse()) return nullptr;
  return std::make_shared<Interaction>(input.PointerPosition(), InteractionType::touch);
}

void InteractableSprite::Started() {
  drageable = true;
  CorrectColliderBounds();
}

// The collider is scaled with the picture, which is taken to be scaled alike along both axes.
void InteractableSprite::Update() {
  if (renderer) FitCollider(std::abs(WorldScale(*renderer).x));
}

void InteractableSprite::CorrectColliderBounds() {
  if (!renderer) renderer = GetObject().Get<Image>();
  if (!renderer) return;
  bCollider = renderer->GetObject().GetInChildren<BoxCollider>();
  // Uses a scale of 1 for the start, and Update then fits the collider with the real scale.
  FitCollider(1);
}

void InteractableSprite::FitCollider(float scale) {
  // At scale 0 the collider keeps its last size, as the division below is impossible.
  if (!bCollider || scale == 0) return;
  const Rect picture = WorldBounds(*renderer);
  // The bounds already contain the scale, and the collider is scaled once more, so it is divided
  // out. A picture 0.8 wide at scale 2 gets 0.4 * WorldUnit, which the scale doubles again.
  bCollider->Size = Vector2{picture.width, picture.height} * (WorldUnit / scale);
}

}  // namespace KvKit
