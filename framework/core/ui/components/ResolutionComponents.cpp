/*
 * Fits scales, camera size, pictures and grid cells to the height and aspect ratio of the display.
 * Each component reads the display when it adjusts and writes the result to a sibling component or
 * to its object, and RequireSibling stops it if that sibling is absent. Camera resizers also share
 * a system that holds the last one to adjust and the event that they raise.
 */
#include "framework/core/ui/components/ResolutionComponents.h"

#include <algorithm>
#include <cmath>

#include "engine/core/Runtime.h"
#include "framework/core/ui/components/RequireSibling.h"

namespace KvKit {

namespace {

struct CameraResizers {
  static constexpr bool IsSystem = true;

  Ref<CameraResizer> last;
  Event<> adjusted;
};

float ScreenHeight() { return System<Display>().Pixels.y; }

}  // namespace

void AdjustScaleByResolution::Scale() {
  const float ratio = ScreenHeight() / float(targetResolution);
  const float stepped = ratio > 0.5f ? 0.25f : ratio > 0.25f ? 0.5f : 1;
  GetObject().Scale = Vector3{1, 1, 1} * (linear ? ratio : stepped);
}

Ref<CameraResizer> CameraResizer::Instance() { return System<CameraResizers>().last; }

Event<>& CameraResizer::OnCameraAdjusted() { return System<CameraResizers>().adjusted; }

void CameraResizer::AdjustCameraSize() {
  Camera& camera = RequireSibling<Camera>(*this);
  // Comes after the camera is found, so a resizer without one does not become the instance.
  System<CameraResizers>().last = this;
  aspectRatio = System<Display>().AspectRatio();
  // Has to be read before the size is overwritten below. On a second call it is the result of the
  // first.
  cameraSize = camera.OrthographicSize;
  cameraWidth = cameraSize * aspectRatio;
  camera.OrthographicSize = std::min(maxCameraWidth / aspectRatio, targetCameraSize);
  OnCameraAdjusted()();
}

void ChangeSpriteByResolution::AdjustByAspectRatio() {
  Image& sprite = RequireSibling<Image>(*this);
  if (const ImageByResolution* nearest = FindNearest()) {
    sprite.SetPicture(nearest->image);
    // An entry without a picture leaves the size as it was. The height read below must already be
    // the new one.
    if (nearest->image) sprite.Sized(float(nearest->image->Width), float(nearest->image->Height));
  }
  // The camera sees 2 * OrthographicSize, so twice that is 4 times. For a size of 5 and a picture
  // 400 high, 4 * 5 * 100 / 400 gives a scale of 5.
  const float scale = 4 * sceneCamera->OrthographicSize * WorldUnit / sprite.Height();
  GetObject().Scale = {scale, scale, 0};
}

const ImageByResolution* ChangeSpriteByResolution::FindNearest() const {
  const ImageByResolution* nearest = nullptr;
  float best = 2000;  // pixels; a picture that is further off is never taken
  for (const ImageByResolution& entry : images) {
    const float distance = std::abs(float(entry.resolution) - ScreenHeight());
    // With >=, the earlier of two equally near entries is kept.
    if (distance >= best || !CloseEnough(System<Display>().AspectRatio(), entry.aspectRatio)) continue;
    nearest = &entry;
    best = distance;
  }
  return nearest;
}

void CorrectGridCellByResolution::AdjustCellSize() {
  Stack& grid = RequireSibling<Stack>(*this);
  const Rect view = viewport->Bounds();
  if (xViewPortPercentage != 0) grid.CellSize.x = view.width * xViewPortPercentage;
  if (yViewPortPercentage != 0) grid.CellSize.y = view.height * yViewPortPercentage;
}

float PerfectOverride::GetReferenceOrthographicSize(int currentResolution) const {
  // The two reference sizes must differ. With 5 and 10, a value of 7 gives 100 + 100 * 2 / 5 =
  // 140.
  return minPPU + (maxPPU - minPPU) * float(currentResolution - minReferenceOrthographicSize) /
                      float(maxReferenceOrthographicSize - minReferenceOrthographicSize);
}

}  // namespace KvKit
