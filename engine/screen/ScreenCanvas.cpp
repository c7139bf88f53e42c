/*
 * Turns drawing calls in logical units, with y upwards, into a list of rectangles in window
 * pixels, with y downwards. BeginFrame sets the scale and corner on which the conversions rest.
 * Push and PushMask stack transforms and clip rectangles, and drawing uses the top of that stack.
 * A draw method hashes what its pixels depend on, fetches or rasterizes the texture, and adds a
 * sprite. EndFrame paints the list if it is new, and trims the caches afterwards.
 */
#include "engine/screen/ScreenCanvas.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "engine/drawing/Boxes.h"
#include "engine/drawing/Pictures.h"
#include "engine/drawing/Warp.h"
#include "engine/ui/Transform2D.h"

namespace Engine {
namespace {

float Length(Vector2 vector) { return std::hypot(vector.x, vector.y); }

// Whether the box is one plain colour, which needs no texture.
bool IsFlat(const BoxStyle& style) {
  return style.top == style.bottom && style.radius == 0 && style.border == 0 && style.shadow == 0 && style.depth == 0 &&
         style.shine == 0;
}

// The cast truncates, so adding 0.5 rounds: 0.5 becomes 128. Clamping comes first, as casting a
// float beyond the range of a byte is undefined.
Uint8 ToByte(float channel) { return Uint8(std::clamp(channel * 255 + 0.5f, 0.0f, 255.0f)); }

SDL_Color ToBytes(Color color) { return {ToByte(color.r), ToByte(color.g), ToByte(color.b), ToByte(color.a)}; }

}  // namespace

ScreenCanvas::ScreenCanvas(SDL_Renderer* target) : textures(target), painter(target) {
  if (IsSoftware(target)) softwarePainter.emplace(target);
}

void ScreenCanvas::BeginFrame(Vector2 windowPixels, Vector2 screenSize) {
  // Stays set until EndFrame, even if BeginFrame runs twice before it.
  wasResized |= std::exchange(window, windowPixels) != windowPixels;
  size = screenSize;
  // A screen of 540 by 960 in a window of 800 by 960 gets scale 1 and bars of 130 pixels left and
  // right. The lower limit keeps FromPixels from dividing by zero.
  scale = std::max(std::min(window.x / size.x, window.y / size.y), 0.01f);
  const Vector2 bars = window - size * scale;
  corner = {std::trunc(bars.x / 2), std::trunc(bars.y / 2)};
  // PixelsAround applies the top group, so the stack must be down to its untransformed base before
  // the mask is computed.
  groups.resize(1);
  groups.front().mask = PixelsAround({0, 0, size.x, size.y}, 0);
  drawList.Begin(int(window.x), int(window.y));
}

// Groups left open are popped first, so that their fades are closed before the list is compared
// and painted.
bool ScreenCanvas::EndFrame() {
  while (groups.size() > 1) Pop();
  const bool isNew = drawList.IsNew();
  if (isNew) Paint();
  drawList.End();
  // Textures are drawn for one size of the window, and that size is unlikely to come back.
  if (std::exchange(wasResized, false)) textures.EvictUnused();
  textures.EndFrame();
  // The entries hold weak pointers and keep no picture alive. Expired ones are swept only when the
  // map has grown, and living ones stay even beyond 256.
  if (pictures.size() > 256) std::erase_if(pictures, [](auto& known) { return known.second.picture.expired(); });
  return isNew;
}

void ScreenCanvas::Paint() { softwarePainter ? softwarePainter->Paint(drawList) : painter.Paint(drawList); }

void ScreenCanvas::ReleaseTextures() {
  textures.Clear();
  painter.ReleaseTargets();
  drawList.Invalidate();
}

Vector2 ScreenCanvas::ToPixels(Vector2 point) const {
  // With scale 0.5, corner 0 and a height of 960, the point (100, 900) becomes pixel (50, 30).
  return {corner.x + point.x * scale, corner.y + (size.y - point.y) * scale};
}

Vector2 ScreenCanvas::FromPixels(Vector2 pixel) const {
  return {(pixel.x - corner.x) / scale, size.y - (pixel.y - corner.y) / scale};
}

// Transforms all four corners and returns the box around them, because in a rotated group any
// corner may be the outermost.
SDL_Rect ScreenCanvas::PixelsAround(const Rect& bounds, float margin) const {
  Vector2 least{1e6f, 1e6f}, most{-1e6f, -1e6f};
  for (const Vector2 point :
       {Vector2{bounds.x - margin, bounds.y - margin}, Vector2{bounds.Right() + margin, bounds.y - margin},
        Vector2{bounds.x - margin, bounds.Top() + margin}, Vector2{bounds.Right() + margin, bounds.Top() + margin}}) {
    const Vector2 pixel = ToPixels(groups.back().Apply(point));
    least = {std::min(least.x, pixel.x), std::min(least.y, pixel.y)};
    most = {std::max(most.x, pixel.x), std::max(most.y, pixel.y)};
  }
  // Rounds edges instead of sizes, so that neighbours meet without a gap. At scale 0.5, boxes from
  // 0 to 5 and 5 to 10 share the edge 2.5, rounded to 3, and get widths of 3 and 2.
  const int left = int(std::lround(least.x)), top = int(std::lround(least.y));
  return {left, top, int(std::lround(most.x)) - left, int(std::lround(most.y)) - top};
}

bool ScreenCanvas::IsVisible(const Rect& bounds, float margin) const {
  if (bounds.IsEmpty()) return false;
  const SDL_Rect pixels = PixelsAround(bounds, margin + 4);
  // An empty mask intersects nothing, so everything drawn under it is skipped here.
  return SDL_HasIntersection(&pixels, &groups.back().mask);
}

// A group enlarged 1.3 times gets 1.5 times the resolution, one of 1.6 gets 2, and 4 is the most.
// Steps keep a growing widget from needing a new texture in each frame; shrunken groups keep the
// plain scale.
float ScreenCanvas::PixelsPerUnit() const {
  const float enlarged = std::max(Length(groups.back().right), Length(groups.back().up));
  return scale * (enlarged <= 1.25f ? 1 : std::min(std::ceil(enlarged * 2) / 2, 4.0f));
}

float ScreenCanvas::PixelsPerUnit(const Rect& picture) const {
  // On a screen 540 wide, a picture of 200 by 300 stops at 2.16 times the scale, even in a group
  // enlarged 4 times. One larger than the screen still gets the plain scale.
  const float mostEnlarged = 1.2f * size.x / std::max(picture.width, picture.height);
  return std::min(PixelsPerUnit(), std::max(mostEnlarged, 1.0f) * scale);
}

ScreenCanvas::PixelSize ScreenCanvas::SizeInPixels(const Rect& bounds, float pixelsPerUnit) {
  return {std::clamp(int(std::lround(bounds.width * pixelsPerUnit)), 1, 8192),
          std::clamp(int(std::lround(bounds.height * pixelsPerUnit)), 1, 8192)};
}

void ScreenCanvas::AddSprite(const Texture& texture, float pixelsPerUnit, Vector2 at, Color tint,
                             const SDL_Rect* part) {
  const Group& group = groups.back();
  const SDL_Rect whole{0, 0, texture.width, texture.height};
  const SDL_Rect from = part ? *part : whole;
  const float opacity = std::clamp(tint.a, 0.0f, 1.0f);
  // An opacity of 0.002 is about half a step of a byte, too little to show.
  if (texture.IsEmpty() || opacity <= 0.002f || from.w <= 0 || from.h <= 0) return;

  // The middle is transformed instead of a corner, because the painter rotates a sprite about the
  // middle of its bounds. Texture rows run downwards, hence the minus for y.
  const Vector2 middle = ToPixels(group.Apply({at.x + (float(from.x) + float(from.w) / 2) / pixelsPerUnit,
                                               at.y - (float(from.y) + float(from.h) / 2) / pixelsPerUnit}));
  // Removes the texture's resolution and applies the group's real enlargement. With scale 1, 150
  // columns at 1.5 pixels per unit in a group enlarged 1.3 times become 130 pixels.
  const float width = float(from.w) * Length(group.right) * scale / pixelsPerUnit;
  const float height = float(from.h) * Length(group.up) * scale / pixelsPerUnit;
  const bool isUpright = group.IsUpright();

  // The list keeps the texture's address, so EndFrame must paint before it evicts anything.
  DrawList::Sprite sprite{.texture = &texture,
                          .part = from,
                          .bounds = {middle.x - width / 2, middle.y - height / 2, width, height},
                          .isBlended = !texture.isOpaque || !isUpright,
                          .tint = {ToByte(tint.r), ToByte(tint.g), ToByte(tint.b), ToByte(opacity)},
                          .mask = group.mask};
  if (isUpright) {
    // Whole pixels keep an unrotated texture sharp.
    sprite.bounds = {std::round(sprite.bounds.x), std::round(sprite.bounds.y), std::round(width), std::round(height)};
  } else {
    // SDL turns clockwise, while angles here grow counterclockwise, as y points up.
    sprite.angle = -std::atan2(double(group.right.y), double(group.right.x)) * 180 / std::numbers::pi;
    // A negative determinant means mirrored axes. A factor of (-1, 1) gives half a turn and a
    // vertical flip, which together mirror left and right.
    sprite.isMirrored = group.right.x * group.up.y - group.right.y * group.up.x < 0;
  }
  drawList.Add(sprite);
}

void ScreenCanvas::Fill(const Rect& bounds, Color color) {
  SDL_Rect pixels = PixelsAround(bounds, 0);
  pixels.w = std::max(pixels.w, 1);  // a hairline stays visible in a small window
  pixels.h = std::max(pixels.h, 1);
  drawList.Add({.bounds = {float(pixels.x), float(pixels.y), float(pixels.w), float(pixels.h)},
                .tint = ToBytes(color),
                .mask = groups.back().mask});
}

void ScreenCanvas::DrawBox(const Rect& bounds, const BoxStyle& style) {
  // Shadow and depth reach beyond the bounds, so a box outside the mask may still show.
  if (!IsVisible(bounds, std::max(style.shadow, style.depth))) return;
  // The painter fills plain rectangles without an angle, so a flat box in a rotated group needs a
  // texture after all.
  if (IsFlat(style) && groups.back().IsUpright()) return Fill(bounds, style.top);
  const float pixelsPerUnit = PixelsPerUnit();
  const auto [width, height] = SizeInPixels(bounds, pixelsPerUnit);
  StyleHash hash;
  // Whatever the drawing below depends on must be in the hash, or a box gets the texture of
  // another. The letter keeps boxes apart from pictures. The position is left out, so a moving box
  // keeps its texture.
  hash.Add('B').Add(pixelsPerUnit).Add(width).Add(height).Add(style.top).Add(style.bottom).Add(style.radius);
  hash.Add(style.border).Add(style.borderColor).Add(style.shadow).Add(style.depth).Add(style.shine);
  const Texture& texture = textures.Get(hash, [&] { return Engine::DrawBox(style, width, height, pixelsPerUnit); });
  // The texture is larger than the box by this margin on each side, so the sprite starts further
  // up and left.
  const float margin = float(MarginOf(style, pixelsPerUnit)) / pixelsPerUnit;
  AddSprite(texture, pixelsPerUnit, {bounds.x - margin, bounds.Top() + margin}, {});
}

// Returns 0 for a picture without pixels, which TextureOf then tells apart by its Key. Real ids
// start at 1.
std::uint64_t ScreenCanvas::IdOf(const PicturePtr& picture) {
  if (picture->Rgba.empty()) return 0;
  PictureId& known = pictures[picture.get()];
  // A new picture may have the address of a destroyed one.
  if (known.picture.lock() != picture) known = {picture, ++lastId};
  return known.id;
}

const Texture& ScreenCanvas::TextureOf(const Picture& picture, std::uint64_t id, PixelSize pixels, float radialFill,
                                       float greyness) {
  StyleHash hash;
  hash.Add('P')
      .Add(id)
      .Add(id ? std::string_view() : picture.Key)
      .Add(pixels.width)
      .Add(pixels.height)
      .Add(radialFill)
      .Add(greyness);
  return textures.Get(hash, [&] {
    Pixels drawn = Rasterize(picture, pixels.width, pixels.height);
    if (radialFill < 1) drawn.KeepRadialFill(radialFill);
    if (greyness > 0) drawn.Desaturate(greyness);
    return drawn;
  });
}

void ScreenCanvas::DrawPicture(const Rect& bounds, const PictureStyle& style) {
  if (!style.picture || !IsVisible(bounds)) return;
  const Picture& picture = *style.picture;
  const Rect inside = PictureBounds(bounds, style);
  const float amount = style.fill == FillDirection::None ? 1 : std::clamp(style.fillAmount, 0.0f, 1.0f);
  // Both are rounded to steps too small to see, so that an animation needs few textures.
  const float radialFill = style.fill == FillDirection::Radial ? std::round(amount * 240) / 240 : 1;
  const float greyness = std::round(std::clamp(style.greyness, 0.0f, 1.0f) * 20) / 20;
  const float pixelsPerUnit = PixelsPerUnit(inside);
  const Texture& texture =
      TextureOf(picture, IdOf(style.picture), SizeInPixels(inside, pixelsPerUnit), radialFill, greyness);

  SDL_Rect part{0, 0, texture.width, texture.height};
  // A straight fill cuts the sprite and not the texture, so one texture serves every amount. An
  // amount of 0 leaves an empty part, which AddSprite drops.
  if (style.fill == FillDirection::Horizontal) part.w = int(std::lround(float(part.w) * amount));
  if (style.fill == FillDirection::Vertical) {
    part.h = int(std::lround(float(part.h) * amount));
    // Fills from the bottom: a quarter of 200 rows shows rows 150 to 199, in their usual place.
    part.y = texture.height - part.h;
  }
  AddSprite(texture, pixelsPerUnit, {inside.x, inside.Top()}, style.tint, &part);
}

void ScreenCanvas::DrawText(const Rect& bounds, const TextStyle& style) {
  if (style.text.empty() || !IsVisible(bounds, style.size)) return;
  const float pixelsPerUnit = PixelsPerUnit();
  const PixelSize limits = SizeInPixels(bounds, pixelsPerUnit);
  StyleHash hash = Texts::LayoutHash(style, {bounds.width, bounds.height});
  // Alpha is left out because it goes into the sprite's tint, so a text can fade without being
  // drawn anew.
  hash.Add(pixelsPerUnit)
      .Add(style.color.r)
      .Add(style.color.g)
      .Add(style.color.b)
      .Add(style.outline)
      .Add(style.outlineColor);
  const Texture& texture =
      textures.Get(hash, [&] { return texts.Draw(style, {bounds.width, bounds.height}, pixelsPerUnit); });

  const int margin = Texts::MarginOf(style, pixelsPerUnit);
  // The texture has a margin around the letters, which alignment must ignore. For 200 pixels of
  // room, a texture of 110 and a margin of 5, the free space is 100; an offset of 50 puts the
  // texture at 45 and its letters at 50.
  const int right = AlignOffset(style.horizontal, limits.width - texture.width + 2 * margin) - margin;
  const int down = AlignOffset(style.vertical, limits.height - texture.height + 2 * margin) - margin;
  AddSprite(texture, pixelsPerUnit,
            {bounds.x + float(right) / pixelsPerUnit, bounds.Top() - float(down) / pixelsPerUnit},
            {1, 1, 1, style.color.a});
}

// The texture holds the visible part of one shape, and lasts only as long as the quad keeps that shape.
void ScreenCanvas::DrawQuad(const std::array<Vector2, 4>& corners, Vector2 drawnSize, const PictureStyle& style) {
  const Group& group = groups.back();
  const SDL_Rect around = PixelsAround(BoxAround(corners), 1 / scale);
  SDL_Rect area{};
  if (!style.picture || !SDL_IntersectRect(&around, &group.mask, &area)) return;

  const StyleHash id = StyleHash().Add('Q').Add(IdOf(style.picture)).Add(std::string_view(style.picture->Key));
  // Works on a copy, since Add changes the hash and `id` is still needed for quadSources.
  StyleHash hash = StyleHash(id).Add(drawnSize.x).Add(drawnSize.y).Add(area.w).Add(area.h);
  std::array<Vector2, 4> pixels;
  for (size_t i = 0; i < pixels.size(); ++i) {
    // Corners are relative to the visible area, so a quad that moves by whole pixels and stays
    // equally visible keeps its hash.
    pixels[i] = ToPixels(group.Apply(corners[i])) - Vector2{float(area.x), float(area.y)};
    hash.Add(pixels[i].x).Add(pixels[i].y);
  }
  const Texture& texture = textures.GetTransient(hash, [&] {
    // Corners 0 to 1 span the picture's width, and 0 to 3 its height.
    const Vector2 shown{Length(pixels[1] - pixels[0]), Length(pixels[3] - pixels[0])};
    return Warp(quadSources.Get(*style.picture, id, drawnSize * scale, shown), pixels, area.w, area.h);
  });
  if (texture.IsEmpty()) return;
  drawList.Add({.texture = &texture,
                .part = {0, 0, area.w, area.h},
                .bounds = {float(area.x), float(area.y), float(area.w), float(area.h)},
                .isBlended = true,
                .tint = ToBytes(style.tint),
                .mask = group.mask});
}

void ScreenCanvas::Push(Vector2 about, Vector2 factor, float rotation, float opacity) {
  Group group = groups.back();
  const float angle = rotation * std::numbers::pi_v<float> / 180;
  const float cosine = rotation == 0 ? 1 : std::cos(angle), sine = rotation == 0 ? 0 : std::sin(angle);
  const Vector2 center = group.Apply(about), right = group.right, up = group.up;
  group.right = (right * cosine + up * sine) * factor.x;
  group.up = (up * cosine - right * sine) * factor.y;
  // Chosen so that `about` stays where it was. Doubling about x = 100 moves the origin to -100,
  // and -100 + 2 * 100 is 100 again.
  group.origin = center - group.right * about.x - group.up * about.y;
  group.isFaded = ToByte(opacity) < 255;
  if (group.isFaded) drawList.BeginFade(ToByte(opacity));
  groups.push_back(group);
}

void ScreenCanvas::PushMask(const Rect& bounds) {
  const SDL_Rect inside = PixelsAround(bounds, 0);
  Group group = groups.back();
  // The copy would inherit the fade of the group below, and Pop would end that fade twice.
  group.isFaded = false;
  // Masks can only shrink as they nest. Without an overlap the mask is set to empty, which the
  // painter skips.
  if (!SDL_IntersectRect(&inside, &groups.back().mask, &group.mask)) group.mask = {0, 0, 0, 0};
  groups.push_back(group);
}

void ScreenCanvas::Pop() {
  // The base group stays, as drawing needs a top, so a surplus Pop does nothing.
  if (groups.size() == 1) return;
  if (groups.back().isFaded) drawList.EndFade();
  groups.pop_back();
}

}  // namespace Engine
