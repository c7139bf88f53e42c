#pragma once

#include <algorithm>
#include <array>
#include <string>

#include "engine/assets/Picture.h"
#include "engine/core/Vector.h"

// What widgets draw on. Coordinates are logical units with the origin at the lower left and y upwards; Display has
// the size of the screen in these units. ScreenCanvas in engine/screen/ is the implementation.

namespace Engine {

struct Rect {
  float x = 0, y = 0, width = 0, height = 0;

  float Right() const { return x + width; }
  float Top() const { return y + height; }
  Vector2 Center() const { return {x + width / 2, y + height / 2}; }
  bool Contains(Vector2 point) const { return point.x >= x && point.x < Right() && point.y >= y && point.y < Top(); }
  bool IsEmpty() const { return width <= 0 || height <= 0; }
  Rect Intersection(const Rect& other) const {
    const float left = std::max(x, other.x), bottom = std::max(y, other.y);
    return {left, bottom, std::min(Right(), other.Right()) - left, std::min(Top(), other.Top()) - bottom};
  }
  friend bool operator==(const Rect&, const Rect&) = default;
};

struct BoxStyle {
  Color top;  // the fill is a gradient from top to bottom
  Color bottom;
  float radius = 0;
  float border = 0;
  Color borderColor;
  float shadow = 0;  // how far a soft shadow reaches below the box
  float depth = 0;   // the thickness: a side in the border's colour shows below the bounds
  float shine = 0;   // up to 1: a lit upper rim and a shaded lower one; below 0 the box looks sunken
};

enum class FillDirection { None, Horizontal, Vertical, Radial };

struct PictureStyle {
  PicturePtr picture;
  Color tint;
  float greyness = 0;  // 1: fully desaturated
  bool keepsAspect = true;
  // Shows only a part, from the left, the bottom or clockwise from the top.
  FillDirection fill = FillDirection::None;
  float fillAmount = 1;
};

enum class Align { Start, Center, End };
// The offset of aligned content from the start, when this much space is left over.
template <class Length>
Length AlignOffset(Align align, Length room) {
  return align == Align::Start ? 0 : align == Align::Center ? room / 2 : room;
}

enum class FontWeight { Regular, Bold };

struct TextStyle {
  std::string text;     // with the rich-text tags <color=#RRGGBB[AA]>, <b> and <u>, in any letter case
  bool hasTags = true;  // false for what a player has written: a "<b>" is shown literally, and tests let it be cut
  float size = 40;
  FontWeight weight = FontWeight::Regular;
  Color color;
  Align horizontal = Align::Center;
  Align vertical = Align::Center;
  bool wraps = true;
  float shrinksTo = 0.5f;  // the share of its size down to which it fits itself; what is still too long ends in "…"
  float outline = 0;       // the width of the letters' outline, which makes them legible on any picture
  Color outlineColor;
};

class Canvas {
 public:
  virtual ~Canvas() = default;

  virtual void DrawBox(const Rect& bounds, const BoxStyle& style) = 0;
  virtual void DrawPicture(const Rect& bounds, const PictureStyle& style) = 0;
  virtual void DrawText(const Rect& bounds, const TextStyle& style) = 0;
  // Draws the picture at `size`, and lays it in perspective on the corners: its lower left, lower right, upper right
  // and upper left. Of the style, only the picture and the tint apply.
  virtual void DrawQuad(const std::array<Vector2, 4>& corners, Vector2 size, const PictureStyle& style) = 0;

  // Until the matching Pop, all that is drawn is scaled and rotated (degrees, counter-clockwise) about the point. The
  // opacity applies to all of it as one picture: its parts don't show through each other.
  virtual void Push(Vector2 about, Vector2 scale, float rotation, float opacity) = 0;
  // Until the matching Pop, nothing is drawn outside the bounds.
  virtual void PushMask(const Rect& bounds) = 0;
  virtual void Pop() = 0;
};

}  // namespace Engine
