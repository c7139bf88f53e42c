#pragma once

#include <optional>
#include <unordered_map>
#include <vector>

#include "engine/drawing/Canvas.h"
#include "engine/screen/DrawList.h"
#include "engine/screen/FramePainter.h"
#include "engine/screen/QuadSources.h"
#include "engine/screen/SoftwarePainter.h"
#include "engine/screen/Texts.h"
#include "engine/screen/Textures.h"

namespace Engine {

// The Canvas of a Screen. It rasterizes each box, picture and text once, at the size in which it is shown, and caches
// the texture. Moving, rotating or fading a widget reuses its texture.
class ScreenCanvas final : public Canvas {
 public:
  explicit ScreenCanvas(SDL_Renderer* target);

  // Scales the screen to fit the window, and centres it.
  void BeginFrame(Vector2 windowPixels, Vector2 screenSize);
  // Paints the frame. Returns false, and paints nothing, if it equals the last one.
  bool EndFrame();
  // Paints the frame whether or not it has changed.
  void Paint();
  void Invalidate() { drawList.Invalidate(); }
  void ReleaseTextures();

  Vector2 ToPixels(Vector2 point) const;
  Vector2 FromPixels(Vector2 pixel) const;

  void DrawBox(const Rect& bounds, const BoxStyle& style) override;
  void DrawPicture(const Rect& bounds, const PictureStyle& style) override;
  void DrawText(const Rect& bounds, const TextStyle& style) override;
  void DrawQuad(const std::array<Vector2, 4>& corners, Vector2 drawnSize, const PictureStyle& style) override;
  void Push(Vector2 about, Vector2 scale, float rotation, float opacity) override;
  void PushMask(const Rect& bounds) override;
  void Pop() override;

 private:
  struct PixelSize {
    int width, height;
  };
  // The transform and the clip rectangle between a Push and its Pop.
  struct Group {
    Vector2 origin, right{1, 0}, up{0, 1};
    SDL_Rect mask{};
    bool isFaded = false;  // Pop ends its fade in the draw list

    Vector2 Apply(Vector2 point) const { return origin + right * point.x + up * point.y; }
    bool IsUpright() const { return right.y == 0 && right.x > 0 && up.y > 0; }
  };
  struct PictureId {
    std::weak_ptr<const Picture> picture;
    std::uint64_t id = 0;
  };

  SDL_Rect PixelsAround(const Rect& bounds, float margin) const;
  bool IsVisible(const Rect& bounds, float margin = 0) const;
  // The resolution of the current group's textures. It rises in steps with the group's scale.
  float PixelsPerUnit() const;
  // The same for a picture, which isn't drawn anew while it grows beyond the width of the screen.
  float PixelsPerUnit(const Rect& picture) const;
  static PixelSize SizeInPixels(const Rect& bounds, float pixelsPerUnit);
  const Texture& TextureOf(const Picture& picture, std::uint64_t id, PixelSize size, float radialFill, float greyness);
  std::uint64_t IdOf(const PicturePtr& picture);

  // Draws a texture, or a part of it. `corner` is the upper left corner of the whole texture.
  void AddSprite(const Texture& texture, float pixelsPerUnit, Vector2 corner, Color tint,
                 const SDL_Rect* part = nullptr);
  void Fill(const Rect& bounds, Color color);

  Texts texts;
  Textures textures;
  QuadSources quadSources;
  DrawList drawList;
  FramePainter painter;
  std::optional<SoftwarePainter> softwarePainter;          // in its place, where there is no graphics card
  std::unordered_map<const Picture*, PictureId> pictures;  // cache keys of the pictures that have pixels
  std::uint64_t lastId = 0;

  std::vector<Group> groups{Group{}};
  Vector2 size;    // of the screen, in logical units
  Vector2 window;  // in pixels
  bool wasResized = false;
  Vector2 corner;  // the screen's upper left corner in the window
  float scale = 0.5f;
};

}  // namespace Engine
