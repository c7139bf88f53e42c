#include "game/core/screens/TitleScreen.h"

namespace Gavelon {

void AddStreet(Under root) {
  AddBackground(root);
  AddImage(root, "Street", "Background/dustwick").Filling().Look.keepsAspect = false;
}

void AddTitleScreen(Under root) {
  AddStreet(root);
  Box& sign = AddWidget<Box>(root, "Sign").At(Anchor::Top, {0, -150}).Sized(820, 260);
  sign.Look = Theme::Surface({Theme::Night.Top, Theme::Night.Bottom, Theme::Amber.Top}, Theme::PanelRadius, 10, 24);
  AddTitle(sign, "Title", "Gavelon", Theme::Gold).Filling().Look.size = Theme::Huge * 1.5f;
}

}  // namespace Gavelon
