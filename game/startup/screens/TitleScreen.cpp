#include "game/startup/screens/TitleScreen.h"

namespace Gavelon {

void AddStreet(WidgetParent root) { AddBackground(root, "Background/dustwick"); }

void AddTitleScreen(WidgetParent root) {
  AddStreet(root);
  Label& title =
      AddOutlinedText(root, "Title", "Gavelon", Theme::Huge * 1.9f).At(Anchor::Top, {0, -130}).Sized(1000, 280);
  AddImage(title, "Gavel", "gavel").At(Anchor::UpperRight, {-40, 90}).Sized(210, 210).GetObject().Rotation = -12;
}

}  // namespace Gavelon
