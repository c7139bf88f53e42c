#pragma once

#include "engine/ui/Widget.h"

namespace Engine {

// A picture: its tint, and how much of it is shown, are in its look. Without a picture it shows nothing.
class Image : public Widget {
 public:
  PictureStyle Style;

  // Above 0, taps go through where the picture is less opaque than this.
  float TapOpacity = 0;

  void SetPicture(PicturePtr picture);
  // Shows the picture of the key, or that of the other key, as soon as it is loaded; until then the old one stays. The
  // last call counts, so a picture that comes late is shown nowhere.
  void Load(std::string key, std::string fallback = {});

  void Draw(Canvas& canvas, const Rect& bounds) override;
  bool IsHitBy(Vector2 point, const Rect& bounds) const override;

 private:
  Task<> LoadAndShow(std::string key, std::string fallback);

  TaskGroup loading;
};

// A coloured box with round corners: panels, bars, backgrounds.
class Box : public Widget {
 public:
  BoxStyle Style;

  void Draw(Canvas& canvas, const Rect& bounds) override { canvas.DrawBox(bounds, WithFlash(Style)); }
};

}  // namespace Engine
