#include "engine/ui/Image.h"

#include "engine/assets/Assets.h"
#include "engine/core/Runtime.h"
#include "engine/drawing/Pictures.h"

namespace Engine {

void Image::SetPicture(PicturePtr picture) {
  loading.StopAll();
  Style.picture = std::move(picture);
}

void Image::Load(std::string key, std::string fallback) {
  loading.StopAll();
  loading.Add(LoadAndShow(std::move(key), std::move(fallback)));
}

Task<> Image::LoadAndShow(std::string key, std::string fallback) {
  Style.picture = co_await System<Assets>().LoadPicture(std::move(key), std::move(fallback));
}

void Image::Draw(Canvas& canvas, const Rect& bounds) {
  if (!Style.picture) return;
  if (GetObject().Motion.Flash.a <= 0) return canvas.DrawPicture(bounds, Style);
  PictureStyle flashing = Style;
  flashing.tint = WithFlash(Style.tint);
  canvas.DrawPicture(bounds, flashing);
}

bool Image::IsHitBy(Vector2 point, const Rect& bounds) const {
  if (!bounds.Contains(point)) return false;
  return TapOpacity <= 0 || !Style.picture || OpacityAt(bounds, Style, point) >= TapOpacity;
}

}  // namespace Engine
