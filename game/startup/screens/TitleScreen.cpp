#include "game/startup/screens/TitleScreen.h"

namespace Gavelon {

void AddTitleScreen(WidgetParent root) {
  AddBackground(root, "Title/yard");
  // A little higher on a tall screen, which has more sky.
  Widget& logo = AddWidget<Widget>(root, "Logo").At({0.5f, 0.68f}, {0, 400}).Sized(1000, 280);
  logo.Pivot = Anchor::Center;
  AddOutlinedText(logo, "Title", "Gavelon", Theme::Huge * 1.75f).At(Anchor::Right).Sized(790, 280);
  AddImage(logo, "Gavel", "Logo/gavel").At(Anchor::Left, {0, 24}).Sized(240, 240);
}

}  // namespace Gavelon
