#pragma once

#include "engine/ui/Widget.h"

namespace Engine {

// A text, with the rich-text tags of TextLook.
class Label : public Widget {
 public:
  TextLook Look;
  bool GrowsWithText = false;  // as high as its lines, however many they are

  const std::string& Text() const { return Look.text; }
  void SetText(std::string_view text) {
    if (Look.text != text) Look.text = text;
  }

  Vector2 SizeIn(Vector2 offered) const override;
  void Draw(Canvas& canvas, const Rect& place) override;
};

}  // namespace Engine
