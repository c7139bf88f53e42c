#include "game/auction/lots/screens/CameraMover.h"

#include <cmath>
#include <utility>

#include "engine/core/Clock.h"
#include "engine/core/Runtime.h"
#include "engine/ui/Camera.h"
#include "engine/ui/Input.h"

namespace Gavelon {
namespace {

constexpr float PanTrailSeconds = 0.25f, ZoomTrailSeconds = 0.07f;
constexpr float Descent = 0.92f;  // the camera can't tilt, so it sinks as it moves forward, to keep the lot in place

// Ends exactly on the target, so that the picture comes to rest.
float Trail(float value, float target, float seconds) {
  const float gap = (value - target) * std::exp(-float(System<Clock>().Delta()) / seconds);
  return std::abs(gap) < 0.1f ? target : target + gap;
}

}  // namespace

CameraMover* CameraMover::Main() {
  const Camera* camera = Camera::Main();
  return camera ? camera->GetObject().Get<CameraMover>() : nullptr;
}

void CameraMover::StartInspect(bool lockZoom) {
  isInspecting = true;
  lockZoomIn = lockZoom;
  glide.Kill();
  if (IsZoomed()) glide = TweenTo(*this, *CameraFollow, &Object::Position, &Vector3::z, InspectPositions.z, 0.3);
}

void CameraMover::FinishInspect() {
  isInspecting = false;
  glide.Kill();
  glide = TweenTo(*this, *CameraFollow, &Object::Position, {}, 0.25);
}

void CameraMover::Update() {
  const float pan = InspectPositions.x * (PointerX() / Display::Width - 0.5f) * 2;
  if (!glide.IsActive()) CameraFollow->Position = IsZoomed() ? Vector3{pan, 0, InspectPositions.z} : Vector3{};
}

// A locked view follows the finger only while it moves.
float CameraMover::PointerX() {
  const Input& input = System<Input>();
  const Vector2 pointer = input.PointerPosition();
  const bool isMoving = std::exchange(lastPointer, pointer) != pointer && input.IsPointerDown();
  return lockZoomIn && !isMoving ? Display::Width / 2 : pointer.x;
}

void CameraMover::LateUpdate() {
  const Vector3 target = CameraFollow->Position;
  trailing.x = Trail(trailing.x, target.x, PanTrailSeconds);
  trailing.z = Trail(trailing.z, target.z, ZoomTrailSeconds);
  trailing.y = -Descent * trailing.z;
  GetObject().Position = rest + (trailing - target);
}

}  // namespace Gavelon
