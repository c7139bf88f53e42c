#pragma once

#include "engine/ui/Image.h"
#include "engine/ui/Label.h"

namespace Engine {

// An icon and a line of text to its right, such as a score or a time. The widget is exactly as wide as the two, so it
// stays centred, or in line with its neighbours, when the text changes. It gets no wider than its parent; the text
// shrinks instead. The icon is a square of the widget's height. Without a picture or a text, the other stands alone.
// Make one with AddIconLabel.
class IconLabel : public Widget {
 public:
  Ref<Image> Icon;
  Ref<Label> Text;
  float Spacing = 0;

  Vector2 SizeIn(Vector2 offered) const override;

 protected:
  void Arrange(const Rect& bounds) override;

 private:
  float TextOffset(float height) const;
};

}  // namespace Engine
