#include "engine/ui/Label.h"

#include <algorithm>
#include <cmath>

namespace Engine {

namespace {

// How wide a text is in one line, in units of its size: close enough to know how many lines it takes.
float EstimatedWidth(std::string_view text) {
  float width = 0;
  for (const char c : text) {
    const auto byte = static_cast<unsigned char>(c);
    if (byte < 0x80)
      width += 0.54f;
    else if (byte >= 0xC0)
      width += byte < 0xE0 ? 0.62f : 1.0f;
  }
  return width;
}

}  // namespace

Vector2 Label::SizeIn(Vector2 offered) const {
  Vector2 size = Widget::SizeIn(offered);
  if (!GrowsWithText || size.x <= 0) return size;
  float lines = 0;
  for (std::string_view rest = Style.text; !rest.empty();) {
    const size_t end = std::min(rest.find('\n'), rest.size());
    lines += std::max(1.0f, std::ceil(EstimatedWidth(rest.substr(0, end)) * Style.size / size.x));
    rest.remove_prefix(std::min(end + 1, rest.size()));
  }
  size.y = std::max(1.0f, lines) * Style.size * 1.3f;
  return size;
}

void Label::Draw(Canvas& canvas, const Rect& bounds) {
  if (GetObject().Motion.Flash.a <= 0) return canvas.DrawText(bounds, Style);
  TextStyle flashing = Style;
  flashing.color = WithFlash(Style.color);
  canvas.DrawText(bounds, flashing);
}

}  // namespace Engine
