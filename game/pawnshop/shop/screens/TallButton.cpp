#include "game/pawnshop/shop/screens/TallButton.h"

#include "game/core/screens/SmallWidgets.h"

namespace Gavelon {

Button& AddTallButton(WidgetParent parent, std::string name, const LabelText& caption, ButtonKind kind) {
  Button& button = AddButton(parent, std::move(name), caption, kind);
  auto& shrinking = button.GetObject().Add<ShrinkButtonOnClick>();
  shrinking.scaleX = shrinking.scaleY = 0.94f;
  return button;
}

IconLabel& AddButtonLine(Button& button, std::string_view pictureKey, const LabelText& text) {
  Label& caption = CaptionOf(button).Across(Anchor::Top, 84, Theme::Gap, -12);
  IconLabel& line = AddIconLabel(button, "Line", pictureKey, text, Theme::Body, caption.Style.color);
  line.Text->Style.outline = caption.Style.outline;
  line.Text->Style.outlineColor = caption.Style.outlineColor;
  line.Text->DisabledColor = caption.DisabledColor;
  return line.At(Anchor::Bottom, {0, 14});
}

Image& AddButtonPicture(Button& button, std::string_view pictureKey) {
  CaptionOf(button).Across(Anchor::Bottom, 64, Theme::Tight, 10);
  Image& picture = AddImage(button, "Picture", pictureKey).Filling(Theme::Tight);
  picture.Size.y -= 64;
  picture.GetObject().Position.y = 34;
  return picture;
}

}  // namespace Gavelon
