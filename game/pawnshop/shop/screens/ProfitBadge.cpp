#include "game/pawnshop/shop/screens/ProfitBadge.h"

#include "engine/data/Format.h"
#include "game/pawnshop/shop/Offers.h"

namespace Gavelon {

static Theme::Shade ShadeOf(int percent) {
  using Theme::Hex;
  if (percent > 0) return {Hex(0x7ED690), Hex(0x5EC476), Hex(0x2C6B3C)};
  if (percent < 0) return {Hex(0xC8746F), Hex(0xAE5E5A), Hex(0x6A2C2A)};
  return {Hex(0xF5C98D), Hex(0xE8B370), Hex(0x8C5D26)};
}

void ProfitBadge::Show(int listPrice, int offer) {
  const int percent = ProfitPercent(listPrice, offer);
  const Theme::Shade shade = ShadeOf(percent);
  Style = Theme::Surface(shade, Size.y / 2, 4);
  text->SetText(Format("{0:+#;-#;0}%", percent));
  text->Style.outlineColor = shade.Edge;
}

ProfitBadge& AddProfitBadge(WidgetParent parent, std::string name, float height) {
  ProfitBadge& badge = AddWidget<ProfitBadge>(parent, std::move(name)).Sized(2.7f * height, height);
  badge.text = AddOutlinedText(badge, "Text", "", 0.68f * height).Filling(6);
  badge.text->Style.wraps = false;
  return badge;
}

}  // namespace Gavelon
