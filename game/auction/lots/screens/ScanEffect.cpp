#include "game/auction/lots/screens/ScanEffect.h"

#include <algorithm>

#include "engine/core/Waits.h"
#include "engine/drawing/Pictures.h"
#include "engine/ui/Widgets.h"
#include "framework/core/signals/GameServices.h"
#include "game/core/items/ItemConfig.h"

namespace Gavelon {

namespace {

constexpr Color ScanColor = Theme::Festive[2];
constexpr Color XRayColor = Theme::Festive[5];
constexpr Color XRayShade = Theme::Hex(0x10204A);
constexpr double FadeSeconds = 0.5;

// The picture in plain white. A tint only darkens, so it can't turn the picture itself into light.
PicturePtr SilhouetteOf(const Picture& picture) {
  constexpr int Side = 160;
  Pixels pixels = Rasterize(picture, Side, Side);
  for (std::size_t i = 0; i < pixels.rgba.size(); i += 4) std::fill_n(&pixels.rgba[i], 3, 255);
  return std::make_shared<const Picture>("", Side, Side, std::move(pixels.rgba));
}

}  // namespace

void ScanEffect::Enable(Color itsColor, double sweepSeconds) {
  if (!silhouette && sprite->Style.picture) silhouette = SilhouetteOf(*sprite->Style.picture);
  color = itsColor;
  GetObject().SetActive(true);
  lineTween.Kill();
  linePosition = 0;
  lineTween = TweenTo(*this, *this, &ScanEffect::linePosition, 1, sweepSeconds).SetEase(Ease::InOutSine).BackAndForth();
  FadeLight(1);
}

Tween ScanEffect::FadeLight(float intensity) {
  lightTween.Kill();
  return lightTween = TweenTo(*this, *this, &ScanEffect::lightIntensity, intensity, FadeSeconds);
}

// ---- the scan ----

void ScanEffect::EnableScanEffect() {
  isXRay = false;
  Enable(ScanColor, 0.6);
}

Task<> ScanEffect::StopScanEffect() {
  if (co_await FadeLight(0) == TweenEnd::Completed) DisableScanEffect();
}

void ScanEffect::DisableScanEffect() {
  lineTween.Kill();
  GetObject().SetActive(false);
}

// ---- the x-ray ----

void ScanEffect::EnableXRay(const std::string& itemId) {
  isXRay = true;
  Enable(XRayColor, 1);
  xRay.StopAll();
  xRay.Add(RunXRay(itemId));
}

Task<> ScanEffect::RunXRay(std::string itemId) {
  if (const ItemConfig* config = GameServices::GetService<ItemRepository>().GetConfig(itemId)) {
    item->Load(config->Thumbnail);
    itemTween.Kill();
    itemTween = TweenTo(*this, *item, &Widget::Alpha, 1, 1);
  }
  co_await Seconds(xrayDelay);
  FadeXRayOut();
}

void ScanEffect::DisableXRay() {
  xRay.StopAll();
  if (IsOn()) FadeXRayOut();
}

Task<> ScanEffect::FadeXRayOut() {
  itemTween.Kill();
  itemTween = TweenTo(*this, *item, &Widget::Alpha, 0, FadeSeconds);
  return StopScanEffect();
}

// ---- drawing ----

void ScanEffect::DrawSilhouette(Canvas& canvas, const Rect& bounds, Color tint, float opacity) const {
  tint.a = opacity * lightIntensity;
  canvas.DrawPicture(bounds, {.picture = silhouette, .tint = tint});
}

void ScanEffect::Draw(Canvas& canvas, const Rect& bounds) {
  if (!silhouette) return;
  const float reach = bounds.width * outlineSize / 200;
  for (const Vector2 side : {Vector2{1, 0}, {0.7f, 0.7f}, {0, 1}, {-0.7f, 0.7f}})
    for (const Vector2 shift : {side * reach, side * -reach})
      DrawSilhouette(canvas, {bounds.x + shift.x, bounds.y + shift.y, bounds.width, bounds.height}, color, 1);
  canvas.DrawPicture(bounds, sprite->Style);
  if (isXRay) DrawSilhouette(canvas, bounds, XRayShade, 0.85f);

  const float line = bounds.y + bounds.height * linePosition;
  const float band = bounds.height * lineHeight / 20;
  for (const auto& [height, tint] : {std::pair{band, color}, {band / 3, Color{}}}) {
    canvas.PushMask({bounds.x, line - height / 2, bounds.width, height});
    DrawSilhouette(canvas, bounds, tint, 0.7f);
    canvas.Pop();
  }
}

ScanEffect& AddScanEffect(Image& picture) {
  auto& effect = AddWidget<ScanEffect>(picture, "ScanEffect").Filling();
  effect.sprite = picture;
  effect.item = AddImage(effect, "Item").Filling();
  effect.item->GetObject().Scale = {0.7f, 0.7f, 1};
  effect.item->Alpha = 0;
  effect.GetObject().SetActive(false);
  return effect;
}

}  // namespace Gavelon
