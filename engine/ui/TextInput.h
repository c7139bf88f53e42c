#pragma once

#include "engine/ui/Input.h"

namespace Engine {

// A line of text that the player types. A tap gives it the focus, and the keyboard with it.
class TextInput : public Widget, public ITapTarget {
 public:
  TextInput() { CatchesTaps = true; }

  Event<const std::string&> Changed;
  Event<const std::string&> Submitted;  // raised by Enter, or by a tap elsewhere

  BoxStyle Frame;
  Color FocusColor;  // the frame's border while the input has the focus
  TextStyle Style;
  TextStyle PlaceholderStyle;  // its text is shown while the input is empty
  int CharacterLimit = 0;      // 0: no limit

  const std::string& Text() const { return Style.text; }
  void SetText(std::string_view text);  // cuts the text at CharacterLimit
  // The next letter replaces the selected text; a space doesn't. Backspace still removes only the last letter.
  void SelectAll() { isSelected = true; }
  bool HasFocus() const;
  static Rect TextBounds(const Rect& bounds);  // the part of the frame that holds the text

  void Disabled() override;
  void PointerUp(Vector2 point, bool isTap) override;
  void Draw(Canvas& canvas, const Rect& bounds) override;

  // Input calls these for the keyboard.
  void Insert(std::string_view typed);
  void RemoveLast();

 private:
  void DrawCaret(Canvas& canvas, const Rect& inside) const;

  bool isSelected = false;
};

}  // namespace Engine
