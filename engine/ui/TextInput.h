#pragma once

#include "engine/ui/Input.h"

namespace Engine {

// A line of text that the player types. A tap gives it the focus, and the keyboard with it.
class TextInput : public Widget, public ITapTarget {
 public:
  TextInput() { CatchesTaps = true; }

  Event<const std::string&> Changed;
  Event<const std::string&> Submitted;  // Enter, or a tap elsewhere

  BoxStyle Frame;
  Color FocusColor;  // of the frame's border, while it has the focus
  TextStyle Style;
  TextStyle PlaceholderStyle;  // with what is shown while there is no text
  int CharacterLimit = 0;      // 0: none

  const std::string& Text() const { return Style.text; }
  void SetText(std::string_view text);  // cut at the limit
  bool HasFocus() const;

  void Disabled() override;
  void PointerUp(Vector2 point, bool isTap) override;
  void Draw(Canvas& canvas, const Rect& bounds) override;

  // From the keyboard.
  void Insert(std::string_view typed);
  void RemoveLast();
};

}  // namespace Engine
