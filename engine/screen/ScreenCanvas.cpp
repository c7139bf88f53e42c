#include "engine/screen/ScreenCanvas.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "engine/screen/Boxes.h"

namespace Engine {
namespace {

float Length(Vector2 vector) { return std::hypot(vector.x, vector.y); }

LookHash HashOf(const TextLook& look, float detail) {
  LookHash hash;
  hash.Add('T').Add(detail).Add(look.text).Add(look.hasTags).Add(look.size).Add(look.weight).Add(look.wraps);
  return hash;
}

Uint8 ToByte(float channel) { return Uint8(std::clamp(channel * 255 + 0.5f, 0.0f, 255.0f)); }

}  // namespace

ScreenCanvas::ScreenCanvas(SDL_Renderer* target, std::string_view drawingsText)
    : renderer(target), drawings(drawingsText), textures(target) {}

void ScreenCanvas::BeginFrame(Vector2 windowPixels) {
  scale = std::max(std::min(windowPixels.x / size.x, windowPixels.y / size.y), 0.01f);
  corner = {std::floor((windowPixels.x - size.x * scale) / 2), std::floor((windowPixels.y - size.y * scale) / 2)};
  groups.resize(1);
  groups.front().mask = PixelsAround({0, 0, size.x, size.y}, 0);
  collage.Begin(int(windowPixels.x), int(windowPixels.y));
}

bool ScreenCanvas::EndFrame() {
  const bool isNew = collage.IsNew();
  if (isNew) collage.Paint(renderer);
  collage.End();
  textures.EndFrame();
  if (measured.size() > 4096) measured.clear();
  if (pictures.size() > 256) std::erase_if(pictures, [](auto& known) { return known.second.picture.expired(); });
  return isNew;
}

void ScreenCanvas::ForgetTextures() {
  textures.Clear();
  collage.Forget();
}

Vector2 ScreenCanvas::ToPixels(Vector2 point) const {
  return {corner.x + point.x * scale, corner.y + (size.y - point.y) * scale};
}

Vector2 ScreenCanvas::FromPixels(Vector2 pixel) const {
  return {(pixel.x - corner.x) / scale, size.y - (pixel.y - corner.y) / scale};
}

SDL_Rect ScreenCanvas::PixelsAround(const Rect& place, float margin) const {
  Vector2 least{1e6f, 1e6f}, most{-1e6f, -1e6f};
  for (const Vector2 point :
       {Vector2{place.x - margin, place.y - margin}, Vector2{place.Right() + margin, place.y - margin},
        Vector2{place.x - margin, place.Top() + margin}, Vector2{place.Right() + margin, place.Top() + margin}}) {
    const Vector2 pixel = ToPixels(groups.back().Apply(point));
    least = {std::min(least.x, pixel.x), std::min(least.y, pixel.y)};
    most = {std::max(most.x, pixel.x), std::max(most.y, pixel.y)};
  }
  const int left = int(std::lround(least.x)), top = int(std::lround(least.y));
  return {left, top, int(std::lround(most.x)) - left, int(std::lround(most.y)) - top};
}

bool ScreenCanvas::IsVisible(const Rect& place, float margin) const {
  if (place.width <= 0 || place.height <= 0 || groups.back().opacity <= 0) return false;
  const SDL_Rect pixels = PixelsAround(place, margin + 4);
  return SDL_HasIntersection(&pixels, &groups.back().mask);
}

float ScreenCanvas::Detail() const {
  const float enlarged = std::max(Length(groups.back().right), Length(groups.back().up));
  return scale * (enlarged <= 1.25f ? 1 : std::min(std::ceil(enlarged * 2) / 2, 4.0f));
}

Texts::Bounds ScreenCanvas::SizeInPixels(const Rect& place) const {
  const float detail = Detail();
  return {std::clamp(int(std::lround(place.width * detail)), 1, 8192),
          std::clamp(int(std::lround(place.height * detail)), 1, 8192)};
}

void ScreenCanvas::Copy(const Texture& texture, Vector2 at, Color tint, const SDL_Rect* part) {
  const Group& group = groups.back();
  const SDL_Rect whole{0, 0, texture.width, texture.height};
  const SDL_Rect from = part ? *part : whole;
  const float detail = Detail(), opacity = std::clamp(tint.a * group.opacity, 0.0f, 1.0f);
  if (!texture.handle || opacity <= 0.002f || from.w <= 0 || from.h <= 0) return;

  const Vector2 middle = ToPixels(group.Apply(
      {at.x + (float(from.x) + float(from.w) / 2) / detail, at.y - (float(from.y) + float(from.h) / 2) / detail}));
  const float width = float(from.w) * Length(group.right) * scale / detail;
  const float height = float(from.h) * Length(group.up) * scale / detail;
  const bool isUpright = group.right.y == 0 && group.right.x > 0 && group.up.y > 0;

  Collage::Piece piece{.texture = texture.handle.get(),
                       .part = from,
                       .place = {middle.x - width / 2, middle.y - height / 2, width, height},
                       .isBlended = !texture.isOpaque || opacity < 1 || !isUpright,
                       .tint = {ToByte(tint.r), ToByte(tint.g), ToByte(tint.b), ToByte(opacity)},
                       .mask = group.mask};
  if (isUpright) {
    piece.place = {std::round(piece.place.x), std::round(piece.place.y), std::round(width), std::round(height)};
  } else {
    piece.angle = -std::atan2(double(group.right.y), double(group.right.x)) * 180 / std::numbers::pi;
    piece.isMirrored = group.right.x * group.up.y - group.right.y * group.up.x < 0;
  }
  collage.Add(piece);
}

void ScreenCanvas::DrawBox(const Rect& place, const BoxLook& look) {
  if (!IsVisible(place, std::max(look.shadow, look.depth))) return;
  const auto [width, height] = SizeInPixels(place);
  const float detail = Detail();
  LookHash hash;
  hash.Add('B').Add(detail).Add(width).Add(height).Add(look.top).Add(look.bottom).Add(look.radius);
  hash.Add(look.border).Add(look.borderColor).Add(look.shadow).Add(look.depth).Add(look.shine);
  const Texture& texture = textures.Get(hash, [&] { return Engine::DrawBox(look, width, height, detail); });
  const float margin = float(MarginOf(look, detail)) / detail;
  Copy(texture, {place.x - margin, place.Top() + margin}, {});
}

std::uint64_t ScreenCanvas::IdOf(const PicturePtr& picture) {
  if (picture->Rgba.empty()) return 0;
  Known& known = pictures[picture.get()];
  // Another picture may live now where one was.
  if (known.picture.lock() != picture) known = {picture, ++lastId};
  return known.id;
}

const Texture& ScreenCanvas::TextureOf(const Picture& picture, std::uint64_t id, Texts::Bounds pixels, float turn,
                                       float greyness) {
  LookHash hash;
  hash.Add('P')
      .Add(id)
      .Add(id ? std::string_view() : picture.Key)
      .Add(pixels.width)
      .Add(pixels.height)
      .Add(turn)
      .Add(greyness);
  return textures.Get(hash, [&] {
    Pixels drawn;
    if (id && picture.Rgba.size() == size_t(picture.Width) * size_t(picture.Height) * 4) {
      drawn.width = picture.Width;
      drawn.height = picture.Height;
      drawn.rgba = picture.Rgba;
      drawn = drawn.Resized(pixels.width, pixels.height);
    } else {
      drawn = drawings.Draw(picture.Key, pixels.width, pixels.height);
    }
    if (turn < 1) drawn.KeepTurn(turn);
    if (greyness > 0) drawn.TurnGrey(greyness);
    return drawn;
  });
}

void ScreenCanvas::DrawPicture(const Rect& place, const PictureLook& look) {
  if (!look.picture || !IsVisible(place)) return;
  const Picture& picture = *look.picture;
  Rect inside = place;
  if (look.keepsAspect && picture.Width > 0 && picture.Height > 0) {
    const float fit = std::min(place.width / float(picture.Width), place.height / float(picture.Height));
    const Vector2 fitted{float(picture.Width) * fit, float(picture.Height) * fit};
    inside = {place.x + (place.width - fitted.x) / 2, place.y + (place.height - fitted.y) / 2, fitted.x, fitted.y};
  }
  const float amount = look.fill == FillDirection::None ? 1 : std::clamp(look.fillAmount, 0.0f, 1.0f);
  // Both go in steps that the eye can't tell apart, so that few of them need drawing.
  const float turn = look.fill == FillDirection::Radial ? std::round(amount * 240) / 240 : 1;
  const float greyness = std::round(std::clamp(look.greyness, 0.0f, 1.0f) * 20) / 20;
  const Texture& texture = TextureOf(picture, IdOf(look.picture), SizeInPixels(inside), turn, greyness);

  SDL_Rect part{0, 0, texture.width, texture.height};
  if (look.fill == FillDirection::Horizontal) part.w = int(std::lround(float(part.w) * amount));
  if (look.fill == FillDirection::Vertical) {
    part.h = int(std::lround(float(part.h) * amount));
    part.y = texture.height - part.h;
  }
  Copy(texture, {inside.x, inside.Top()}, look.tint, &part);
}

void ScreenCanvas::DrawText(const Rect& place, const TextLook& look) {
  if (look.text.empty() || !IsVisible(place, look.size)) return;
  const float detail = Detail();
  const Texts::Bounds bounds = SizeInPixels(place);
  LookHash hash = HashOf(look, detail);
  hash.Add(look.color.r).Add(look.color.g).Add(look.color.b).Add(look.horizontal).Add(look.shrinksToFit);
  hash.Add(look.outline).Add(look.outlineColor);
  if (look.wraps || look.shrinksToFit) hash.Add(bounds.width).Add(bounds.height);
  const Texture& texture = textures.Get(hash, [&] { return texts.Draw(look, bounds, detail); });

  const auto offset = [](Align align, int room) {
    return align == Align::Start ? 0 : align == Align::Center ? room / 2 : room;
  };
  const int margin = Texts::MarginOf(look, detail);
  const int right = offset(look.horizontal, bounds.width - texture.width + 2 * margin) - margin;
  const int down = offset(look.vertical, bounds.height - texture.height + 2 * margin) - margin;
  Copy(texture, {place.x + float(right) / detail, place.Top() - float(down) / detail}, {1, 1, 1, look.color.a});
}

Vector2 ScreenCanvas::MeasureText(const TextLook& look, float width) {
  const float detail = scale;
  const auto [entry, isNew] = measured.emplace(HashOf(look, detail).Add(width).Value(), Vector2{});
  if (isNew) {
    const Texts::Bounds bounds = texts.Measure(look, int(std::lround(width * detail)), detail);
    entry->second = {float(bounds.width) / detail, float(bounds.height) / detail};
  }
  return entry->second;
}

void ScreenCanvas::Push(Vector2 about, Vector2 factor, float rotation, float opacity) {
  Group group = groups.back();
  const float angle = rotation * std::numbers::pi_v<float> / 180;
  const float cosine = rotation == 0 ? 1 : std::cos(angle), sine = rotation == 0 ? 0 : std::sin(angle);
  const Vector2 center = group.Apply(about), right = group.right, up = group.up;
  group.right = (right * cosine + up * sine) * factor.x;
  group.up = (up * cosine - right * sine) * factor.y;
  group.origin = center - group.right * about.x - group.up * about.y;
  group.opacity *= opacity;
  groups.push_back(group);
}

void ScreenCanvas::PushMask(const Rect& place) {
  const SDL_Rect inside = PixelsAround(place, 0);
  Group group = groups.back();
  if (!SDL_IntersectRect(&inside, &groups.back().mask, &group.mask)) group.mask = {0, 0, 0, 0};
  groups.push_back(group);
}

void ScreenCanvas::Pop() {
  if (groups.size() > 1) groups.pop_back();
}

}  // namespace Engine
