#pragma once

#include <vector>

#include "engine/ui/Camera.h"
#include "engine/ui/Image.h"
#include "engine/ui/Stack.h"
#include "framework/KvKit.h"

// Components that adapt their object to the device's screen, once, when they start. Resolutions are heights in pixels
// (Display::Pixels), and aspect ratios are width / height.
//
//   auto& cells = AddGrid(panel, "Items", {200, 200}).GetObject().Add<CorrectGridCellByResolution>();
//   cells.viewport = panel;
//   cells.xViewPortPercentage = 0.25f;
namespace KvKit {

// Scales its object by the screen's height. In steps, a taller screen gets the smaller scale: it shows the variant of
// SpriteManager that has more pixels.
class AdjustScaleByResolution final : public Component {
 public:
  int targetResolution = 2272;
  bool linear = false;  // true: height / targetResolution; false: 0.25 above half of it, 0.5 above a quarter, else 1

  void Started() override { Scale(); }
  void Scale();
};

// Gives its object's camera the target size, or a smaller one on a screen that would show too much to the sides.
class CameraResizer final : public Component {
 public:
  static Ref<CameraResizer> Instance();  // the one that adjusted last
  static Event<>& OnCameraAdjusted();    // raised even when the size stays the same

  float targetCameraSize = 2.844883f;  // half of the height, in world units
  float maxCameraWidth = 1.905064f;    // half of the width

  // What the last adjustment found, before it changed anything.
  float aspectRatio = 0;
  float cameraSize = 0;
  float cameraWidth = 0;

  void Started() override { AdjustCameraSize(); }
  void AdjustCameraSize();
};

// A picture and the screen that it is made for.
struct ImageByResolution {
  int resolution = 0;
  PicturePtr image;
  float scaleFactor = 1;  // not applied
  float aspectRatio = 0;
};

// Gives its object's Image the picture, and that picture's size, whose resolution is nearest to the screen's. Pictures
// for narrower screens are left out. Then it scales the object to twice the height that the camera sees.
class ChangeSpriteByResolution final : public Component {
 public:
  std::vector<ImageByResolution> images;
  Ref<Camera> sceneCamera;
  float epsilon = 1.2e-7f;  // how much wider than a picture's aspect ratio the screen may be

  void Started() override { AdjustByAspectRatio(); }
  void AdjustByAspectRatio();

 private:
  const ImageByResolution* FindNearest() const;
  bool CloseEnough(float a, float b) const { return a - b < epsilon; }
};

// Sizes the cells of its object's grid as fractions of another widget. A fraction of 0 leaves that side as it is.
class CorrectGridCellByResolution final : public Component {
 public:
  float xViewPortPercentage = 0;  // 0.5 is half
  float yViewPortPercentage = 0;
  Ref<Widget> viewport;

  void Started() override { AdjustCellSize(); }
  void AdjustCellSize();
};

// Interpolates the pixels per unit between two reference sizes, and extrapolates beyond them.
struct PerfectOverride {
  int maxReferenceOrthographicSize = 0;
  int minReferenceOrthographicSize = 0;
  float minPPU = 100;
  float maxPPU = 200;

  float GetReferenceOrthographicSize(int currentResolution) const;
};

// Notes the screen height that a scene is designed for. It has no effect on the running game.
class ForceHeightSimulation final : public Component {
 public:
  int height = 0;
};

}  // namespace KvKit
