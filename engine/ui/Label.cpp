#include "engine/ui/Label.h"

#include <utility>

#include "engine/core/Runtime.h"
#include "engine/ui/TextMeasurer.h"

namespace Engine {

Vector2 Label::SizeIn(Vector2 offered) const {
  Vector2 size = Widget::SizeIn(offered);
  if (GrowsWithText && size.x > 0)
    size.y = System<ITextMeasurer>().Measure(Style, {size.x, ITextMeasurer::MaxLength}).Size.y;
  return size;
}

void Label::Draw(Canvas& canvas, const Rect& bounds) {
  const bool isDisabled = DisabledColor && !LooksInteractable();
  // A copy of the style would copy the text in every frame of a flash.
  const Color color = std::exchange(Style.color, WithFlash(isDisabled ? *DisabledColor : Style.color));
  const float outline = std::exchange(Style.outline, isDisabled ? 0 : Style.outline);
  canvas.DrawText(bounds, Style);
  Style.color = color;
  Style.outline = outline;
}

}  // namespace Engine
