#include "game/characters/avatars/screens/ColorScrollUI.h"

#include "framework/core/app/KvApp.h"
#include "framework/core/audio/IAudioManager.h"

namespace Gavelon {

using namespace Theme;

static constexpr float SwatchSize = 70;

static void SetState(Button& swatch, bool isSelected) {
  swatch.Face.border = isSelected ? 8 : 4;
  swatch.Face.borderColor = isSelected ? Ink : Kraft.Edge;
  swatch.GetObject().Scale = Vector3{1, 1, 1} * (isSelected ? 1.14f : 0.94f);
}

void ColorScrollUI::Setup(const std::vector<Color>& palette, Color current) {
  content->GetObject().SetActive(!palette.empty());
  content->GetObject().DestroyChildren();
  content->ScrollToStart();
  selected = nullptr;
  for (const Color color : palette) {
    Button& swatch = AddWidget<Button>(*content, "Color").Sized(SwatchSize, SwatchSize);
    swatch.Face = {.top = color, .bottom = color, .radius = SwatchSize / 2, .shine = 1};
    SetState(swatch, false);
    swatch.Clicked.Listen(*this, [this, &swatch, color] { OnClicked(swatch, color); });
    if (!selected || color == current) SelectColor(swatch);
  }
}

void ColorScrollUI::OnClicked(Button& swatch, Color color) {
  KvApp::Audio().PlaySound("sfx_avatars_change_color");
  if (selected == &swatch) return;
  SelectColor(swatch);
  ColorSelected(color);
}

void ColorScrollUI::SelectColor(Button& swatch) {
  if (selected) SetState(*selected, false);
  SetState(swatch, true);
  selected = swatch;
}

ColorScrollUI& AddColorScroll(WidgetParent parent, float height) {
  ScrollView& content = AddScrollView(parent, "Colors").Across(Anchor::Top, height);
  content.Direction = Stack::Kind::Horizontal;
  content.AlignLine = Align::Center;
  content.Spacing = Tight;
  content.Padding = Tight;
  auto& colors = content.GetObject().Add<ColorScrollUI>();
  colors.content = content;
  return colors;
}

}  // namespace Gavelon
