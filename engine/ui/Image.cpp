#include "engine/ui/Image.h"

#include <algorithm>

#include "engine/assets/Assets.h"
#include "engine/core/Runtime.h"

namespace Engine {

void Image::SetPicture(PicturePtr picture) {
  loading.StopAll();
  Look.picture = std::move(picture);
}

void Image::Load(std::string key, std::string fallback) {
  loading.StopAll();
  loading.Add(LoadAndShow(std::move(key), std::move(fallback)));
}

Task<> Image::LoadAndShow(std::string key, std::string fallback) {
  Look.picture = co_await System<Assets>().LoadPicture(std::move(key), std::move(fallback));
}

void Image::Draw(Canvas& canvas, const Rect& place) {
  if (!Look.picture) return;
  if (GetObject().Motion.Flash.a <= 0) return canvas.DrawPicture(place, Look);
  PictureLook flashing = Look;
  flashing.tint = Lit(Look.tint);
  canvas.DrawPicture(place, flashing);
}

bool Image::IsHitBy(Vector2 point, const Rect& place) const {
  if (!place.Contains(point)) return false;
  if (TapOpacity <= 0 || !Look.picture || Look.picture->Rgba.empty()) return true;
  const Picture& picture = *Look.picture;
  const int column = static_cast<int>((point.x - place.x) / place.width * static_cast<float>(picture.Width));
  const int row = static_cast<int>((place.Top() - point.y) / place.height * static_cast<float>(picture.Height));
  const int pixel = std::clamp(row, 0, picture.Height - 1) * picture.Width + std::clamp(column, 0, picture.Width - 1);
  return static_cast<float>(picture.Rgba[static_cast<size_t>(pixel) * 4 + 3]) >= TapOpacity * 255;
}

}  // namespace Engine
