#pragma once

#include "engine/ui/Widget.h"

namespace Engine {

// A picture: its tint, and how much of it is shown, are in its look. Without a picture it shows nothing.
class Image : public Widget {
 public:
  PictureLook Look;

  // Above 0, taps go through where the picture is less opaque than this.
  float TapOpacity = 0;

  void SetPicture(PicturePtr picture) { Look.picture = std::move(picture); }

  void Draw(Canvas& canvas, const Rect& place) override;
  bool IsHitBy(Vector2 point, const Rect& place) const override;
};

// A coloured box with round corners: panels, bars, backgrounds.
class Box : public Widget {
 public:
  BoxLook Look;

  void Draw(Canvas& canvas, const Rect& place) override { canvas.DrawBox(place, Lit(Look)); }
};

}  // namespace Engine
