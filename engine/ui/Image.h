#pragma once

#include "engine/ui/Widget.h"

namespace Engine {

// Shows a picture, with the tint and the fill of its style. Without a picture it shows nothing.
class Image : public Widget {
 public:
  PictureStyle Style;

  // When above 0, taps pass through wherever the picture is less opaque than this.
  float TapOpacity = 0;

  void SetPicture(PicturePtr picture);
  // Loads the picture of `key`, or else of `fallback`, and keeps showing the old one until then. A later Load or
  // SetPicture cancels the load.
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
