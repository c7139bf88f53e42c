#pragma once

#include <unordered_map>
#include <vector>

#include "engine/drawing/Drawings.h"
#include "engine/screen/DrawList.h"
#include "engine/screen/FramePainter.h"
#include "engine/screen/Texts.h"
#include "engine/screen/Textures.h"
#include "engine/ui/Canvas.h"

namespace Engine {

// Draws for the widgets. Everything is drawn once at the size in which it is shown, kept as a texture, and copied from
// then on; what moves or changes its opacity is drawn once as well.
class ScreenCanvas final : public Canvas {
 public:
  explicit ScreenCanvas(SDL_Renderer* target);

  // The screen lies in the middle of the window, as large as it can be.
  void BeginFrame(Vector2 windowPixels, Vector2 screenSize);
  // Paints what was drawn. False when it looks like the last frame, which then still stands.
  bool EndFrame();
  // Paints the frame whether or not it has changed.
  void Paint() { painter.Paint(drawList); }
  void ForgetPainting() { drawList.Invalidate(); }
  void ForgetTextures();

  Vector2 ToPixels(Vector2 point) const;
  Vector2 FromPixels(Vector2 pixel) const;

  void DrawBox(const Rect& bounds, const BoxStyle& style) override;
  void DrawPicture(const Rect& bounds, const PictureStyle& style) override;
  void DrawText(const Rect& bounds, const TextStyle& style) override;
  void Push(Vector2 about, Vector2 scale, float rotation, float opacity) override;
  void PushMask(const Rect& bounds) override;
  void Pop() override;

 private:
  struct PixelSize {
    int width, height;
  };
  // Where a group's points lie on the screen, and what may be seen of it.
  struct Group {
    Vector2 origin, right{1, 0}, up{0, 1};
    SDL_Rect mask{};
    bool isFaded = false;  // Pop ends its fade in the draw list

    Vector2 Apply(Vector2 point) const { return origin + right * point.x + up * point.y; }
    bool IsUpright() const { return right.y == 0 && right.x > 0 && up.y > 0; }
  };
  struct Known {
    std::weak_ptr<const Picture> picture;
    std::uint64_t id = 0;
  };

  SDL_Rect PixelsAround(const Rect& bounds, float margin) const;
  bool IsVisible(const Rect& bounds, float margin = 0) const;
  // Pixels per logical unit in which things of this group are drawn: enough for those that stay enlarged.
  float Detail() const;
  PixelSize SizeInPixels(const Rect& bounds) const;
  const Texture& TextureOf(const Picture& picture, std::uint64_t id, PixelSize size, float turn, float greyness);
  std::uint64_t IdOf(const PicturePtr& picture);

  // Copies a part of a texture whose upper left corner lies at this point.
  void Copy(const Texture& texture, Vector2 corner, Color tint, const SDL_Rect* part = nullptr);
  void Fill(const Rect& bounds, Color color);

  Drawings drawings;
  Texts texts;
  Textures textures;
  DrawList drawList;
  FramePainter painter;
  std::unordered_map<const Picture*, Known> pictures;  // those with pixels of their own
  std::uint64_t lastId = 0;

  std::vector<Group> groups{Group{}};
  Vector2 size;    // of the screen, in logical units
  Vector2 window;  // in pixels
  bool wasResized = false;
  Vector2 corner;  // the screen's upper left one in the window
  float scale = 0.5f;
};

}  // namespace Engine
