#include "engine/ui/IconLabel.h"

#include "engine/core/Runtime.h"
#include "engine/ui/TextMeasurer.h"

namespace Engine {

float IconLabel::TextOffset(float height) const {
  if (!Icon->Style.picture) return 0;
  return Text->Text().empty() ? height : height + Spacing;
}

Vector2 IconLabel::SizeIn(Vector2 offered) const {
  const float height = Widget::SizeIn(offered).y, offset = TextOffset(height);
  // A row that takes its width from its children offers none.
  const float room = offered.x > 0 ? offered.x - offset : ITextMeasurer::MaxLength;
  return {offset + System<ITextMeasurer>().Measure(Text->Style, {room, height}).Size.x, height};
}

void IconLabel::Arrange(const Rect& bounds) {
  Widget::Arrange(bounds);  // for other children, such as a badge
  const float offset = TextOffset(bounds.height);
  SetBounds(Icon->GetObject(), {bounds.x, bounds.y, bounds.height, bounds.height});
  SetBounds(Text->GetObject(), {bounds.x + offset, bounds.y, bounds.width - offset, bounds.height});
}

}  // namespace Engine
