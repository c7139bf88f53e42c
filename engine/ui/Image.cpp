#include "engine/ui/Image.h"

#include <algorithm>

#include "engine/assets/Assets.h"
#include "engine/core/Runtime.h"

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
  if (TapOpacity <= 0 || !Style.picture || Style.picture->Rgba.empty()) return true;
  const Picture& picture = *Style.picture;
  const int column = static_cast<int>((point.x - bounds.x) / bounds.width * static_cast<float>(picture.Width));
  const int row = static_cast<int>((bounds.Top() - point.y) / bounds.height * static_cast<float>(picture.Height));
  const int pixel = std::clamp(row, 0, picture.Height - 1) * picture.Width + std::clamp(column, 0, picture.Width - 1);
  return static_cast<float>(picture.Rgba[static_cast<size_t>(pixel) * 4 + 3]) >= TapOpacity * 255;
}

}  // namespace Engine
