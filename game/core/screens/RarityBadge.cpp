#include "game/core/screens/RarityBadge.h"

#include <algorithm>
#include <cmath>

#include "engine/assets/Assets.h"
#include "engine/core/Runtime.h"
#include "engine/data/Text.h"
#include "framework/services/localization/Localize.h"
#include "game/core/config/RarityConfig.h"

namespace Gavelon {
namespace {

using Theme::Hex;

constexpr RarityStyle Styles[] = {
    {RarityTypes::Common, {Hex(0xAFBDC6), Hex(0x74848F), Hex(0x3E4A54)}, "CategoryCommonText", "Rarity/common"},
    {RarityTypes::Rare, {Hex(0x62B5FA), Hex(0x2670CC), Hex(0x143B78)}, "CategoryRareText", "Rarity/rare"},
    {RarityTypes::Epic, {Hex(0xC67DF5), Hex(0x8A38C2), Hex(0x4A1A70)}, "CategoryEpicText", "Rarity/epic"},
    {RarityTypes::Legendary,
     {Hex(0xFFCB3D), Hex(0xE87A0C), Hex(0x853B06)},
     "CategoryLegendaryText",
     "Rarity/legendary"},
};

constexpr Vector2 BadgeSize{336, 64};
constexpr float EmblemSize = 92;

Color Lightened(Color color) {
  const auto lighten = [](float channel) { return std::lerp(channel, 1.0f, 0.3f); };
  return {lighten(color.r), lighten(color.g), lighten(color.b)};
}

void ShowEmblem(Image& emblem, const RarityStyle& style) {
  emblem.SetPicture(System<Assets>().ReadPicture(style.PictureKey));
  emblem.Style.tint = Lightened(style.Shade.Top);
}

}  // namespace

const RarityStyle& RarityStyleOf(std::string_view rarity) {
  const auto* found =
      std::ranges::find_if(Styles, [&](const auto& style) { return EqualsIgnoreCase(style.Id, rarity); });
  return found != std::end(Styles) ? *found : Styles[0];
}

void RarityBadge::SetRarity(std::string_view rarity) {
  const RarityStyle& style = RarityStyleOf(rarity);
  Style = Theme::Surface(style.Shade, BadgeSize.y / 2, 4);
  Style.depth = 5;
  ShowEmblem(*emblem, style);
  text->Style.outlineColor = style.Shade.Edge;
  Localize(*text, style.TextKey);
  if (!EqualsIgnoreCase(style.Id, rarity)) text->SetText(rarity);
  GetObject().SetActive(!rarity.empty());
}

RarityBadge& AddRarityBadge(WidgetParent parent, std::string name, std::string_view rarity) {
  RarityBadge& badge = AddWidget<RarityBadge>(parent, std::move(name)).Sized(BadgeSize.x, BadgeSize.y);
  badge.emblem = AddImage(badge, "Emblem").At(Anchor::Left, {-Theme::Tight, 0}).Sized(EmblemSize, EmblemSize);
  Label& text = AddOutlinedText(badge, "Text", "", Theme::Small).Filling();
  text.Size.x = -EmblemSize - Theme::Tight;
  text.GetObject().Position.x = EmblemSize / 2 - Theme::Tight;
  text.Style.hasTags = false;
  text.Style.wraps = false;
  badge.text = text;
  badge.SetRarity(rarity);
  return badge;
}

Image& AddRarityEmblem(WidgetParent parent, std::string_view rarity) {
  Image& emblem = AddImage(parent, "Emblem").Sized(EmblemSize, EmblemSize);
  ShowEmblem(emblem, RarityStyleOf(rarity));
  return emblem;
}

}  // namespace Gavelon
