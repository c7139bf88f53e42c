#include "game/core/screens/TitleScreen.h"

namespace Gavelon {

void AddTitleScreen(WidgetParent root) {
  AddBackground(root, "Title/yard");
  // A little higher on a tall screen, which has more sky.
  Widget& logo = AddWidget<Widget>(root, "Logo").At({0.5f, 0.68f}, {0, 400}).Sized(1000, 280);
  logo.Pivot = Anchor::Center;
  AddOutlinedText(logo, "Title", "Gavelon", Theme::Huge * 1.75f).At(Anchor::Right).Sized(790, 280);
  AddImage(logo, "Gavel", "Logo/gavel").At(Anchor::Left, {0, 24}).Sized(240, 240);
}

Stack& AddPopupBelowYard(WidgetParent root, const LabelText& title) {
  Stack& panel = AddPopup(root, title, 980).At(Anchor::Bottom, {0, 44});
  panel.Spacing = 18;
  DimOf(panel).Alpha = 0;
  return panel;
}

Label& AddIllustratedMessage(WidgetParent panel, std::string_view pictureKey, const LabelText& text) {
  Stack& row = AddRow(panel, "IllustratedMessage", 270);
  AddImage(row, "Picture", pictureKey).Sized(220, 220);
  Label& message = AddText(row, "Message", text, Theme::Body).Filling();
  message.Style.horizontal = Align::Start;
  return message;
}

}  // namespace Gavelon
