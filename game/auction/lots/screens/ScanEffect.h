#pragma once

#include <string>

#include "engine/motion/Tween.h"
#include "engine/ui/Image.h"
#include "game/Gavelon.h"

namespace Gavelon {

// Draws a prop's picture again with a glowing outline and a band of light that sweeps up and down. An inspection plays
// it as a scan. A skill plays it as an x-ray, which also shows the item inside a box. While it is off, its object is
// inactive.
class ScanEffect final : public Widget {
 public:
  static constexpr double xrayDelay = 10;  // seconds until an x-ray switches itself off

  void EnableScanEffect();
  Task<> StopScanEffect();  // fades the light out first
  void DisableScanEffect();

  // An item that the configuration doesn't have isn't shown.
  void EnableXRay(const std::string& itemId);
  void DisableXRay();

  bool IsOn() const { return GetObject().IsSelfActive(); }
  void Draw(Canvas& canvas, const Rect& bounds) override;

  Ref<Image> sprite;         // the prop's picture
  Ref<Image> item;           // the x-ray's thumbnail, which fades by its Alpha
  float lineHeight = 3;      // in twentieths of the picture's height
  float outlineSize = 5;     // in hundredths of its width, across both sides
  float linePosition = 0;    // from the bottom, 0, to the top, 1
  float lightIntensity = 0;  // 0 to 1

 private:
  void Enable(Color itsColor, double sweepSeconds);
  Tween FadeLight(float intensity);
  Task<> RunXRay(std::string itemId);
  Task<> FadeXRayOut();
  void DrawSilhouette(Canvas& canvas, const Rect& bounds, Color tint, float opacity) const;

  PicturePtr silhouette;
  Color color;
  bool isXRay = false;
  Tween lineTween, lightTween, itemTween;
  TaskGroup xRay;
};

// Adds an effect that is off.
ScanEffect& AddScanEffect(Image& picture);

}  // namespace Gavelon
