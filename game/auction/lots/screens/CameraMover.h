#pragma once

#include "engine/motion/Tween.h"
#include "game/Gavelon.h"

namespace Gavelon {

// Zooms and pans the camera over the current lot. It is on the camera, the innermost of three nested objects:
//
//   CM_CameraControls   the rig, which LotController moves along the row of lots
//     CameraFollow      the target, which this component moves within the rig
//       camera          stands high and in front of the target, and trails it smoothly
class CameraMover final : public Component {
 public:
  // That of the main camera, or null.
  static CameraMover* Main();

  Ref<Object> CM_CameraControls;
  Ref<Object> CameraFollow;
  Vector3 InspectPositions;  // of the zoomed view: x is how far it pans to each side, and z how far it moves forward

  // From now on the view can zoom. With `lockZoom` it stays zoomed without any input.
  void StartInspect(bool lockZoom);
  void FinishInspect();
  void StartZoom() { isZoomIn = true; }
  void FinishtZoom() { isZoomIn = false; }

  void Started() override { rest = GetObject().Position; }
  void Update() override;
  void LateUpdate() override;

 private:
  bool IsZoomed() const { return isInspecting && (isZoomIn || lockZoomIn); }
  float PointerX();

  bool isInspecting = false;
  bool isZoomIn = false;
  bool lockZoomIn = false;
  Tween glide;
  Vector2 lastPointer;
  Vector3 rest;      // the camera's own position while the target stands still at the origin
  Vector3 trailing;  // a point that trails the target
};

}  // namespace Gavelon
