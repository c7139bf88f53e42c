#pragma once

#include <functional>
#include <memory>

#include "engine/ui/Image.h"
#include "framework/KvKit.h"

// Gestures of one finger or the mouse, wherever they are on the screen. For a tap or a drag of one widget, ITapTarget
// and IDragTarget of engine/ui/Input.h are simpler.
//
//   if (const auto gesture = KvInteractionLib::GetSingleTouchInteraction())
//     gesture->MonitorTouch(*this, [this](const Interaction& moved) { Follow(moved.position); },
//                           [this](const Interaction& ended) { ended.IsTap() ? Open() : Drop(); });
namespace KvKit {

enum class InteractionType { touch, click };

// One gesture, from touch to release. Points are in the screen's logical units. Create it with std::make_shared.
class Interaction : public std::enable_shared_from_this<Interaction> {
 public:
  using InteractionCallback = std::function<void(const Interaction&)>;

  Interaction(Vector2 point, InteractionType itsType) : position(point), initialPosition(point), type(itsType) {}

  Vector2 position;
  Vector2 initialPosition;
  InteractionType type;
  float tapThreshold = 0.01f;  // a fraction of the screen's width and height

  double Duration() const { return duration; }  // in seconds of game time
  // Whether the pointer is less than the threshold from where it started, along both axes.
  bool IsTap() const;

  // Calls `moved` now and about once a frame while the pointer is down, and then `ended`. If the owner is destroyed
  // first, neither is called again. A click is no longer in course when `ended` runs; a touch still is.
  void MonitorTouch(Component& owner, InteractionCallback moved, InteractionCallback ended);

 private:
  static Task<> WatchInteraction(Ref<Component> owner, std::shared_ptr<Interaction> gesture, InteractionCallback moved,
                                 InteractionCallback ended);

  double duration = 0;
};

class KvInteractionLib {
 public:
  // Whether a gesture is being monitored.
  static bool SingleInteractionInCourse();
  // The gesture of the finger that is down. Null if there is none, or while a gesture is being monitored.
  static std::shared_ptr<Interaction> GetSingleTouchInteraction();
};

// An invisible area that catches taps for its ancestors.
class BoxCollider final : public Widget {
 public:
  BoxCollider() { CatchesTaps = true; }
};

// Keeps the BoxCollider below an Image as large as the picture. It is the base class of pictures that the player taps
// or drags: a subclass monitors the gesture and calls the three actions.
class InteractableSprite : public Component {
 public:
  Ref<Image> renderer;  // if empty, that of its own object
  bool drageable = false;

  virtual void DraggedAction(const Interaction& interaction, Vector3 clickOffSet) {}
  virtual void TapAction() {}
  virtual void TouchEndAction() {}

  void Started() override;
  void Update() override;
  void CorrectColliderBounds();

 private:
  void FitCollider(float scale);

  Ref<BoxCollider> bCollider;
};

}  // namespace KvKit
